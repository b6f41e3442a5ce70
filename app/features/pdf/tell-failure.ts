import { debugLog } from '#app/base/log.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'

/** Says what has failed, and why where the app has words for it: those of the browser are in English. */
export function tellFailure(name: string, error: unknown) {
  debugLog(name, { error, tag: 'pdf' })
  const { message } = error as Error
  showToast(`${name}: ${/\p{Script=Han}/u.test(message) ? message : '请稍后再试'}`)
}
