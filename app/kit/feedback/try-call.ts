import { debugLog } from '#app/base/log.ts'
import { failureOf } from '#app/link/http/transport.ts'
import { notices, snackbar } from './snackbar.ts'

/** Tells the user why a call has failed, and answers whether it hasn't. */
export async function tryCall(call: () => Promise<unknown>) {
  try {
    await call()
    return true
  } catch (error) {
    tellFailure(error)
    return false
  }
}

/** The same for photos, films and recordings: what keeps them out says so in its own words. */
export async function tryToAdd(add: () => Promise<unknown>) {
  try {
    await add()
    return true
  } catch (error) {
    debugLog('Nothing was added', { error, tag: 'files' })
    snackbar('错误', (error as Error).message)
    return false
  }
}

export function tellFailure(error: unknown) {
  debugLog('A call failed', { error, tag: 'http' })
  tellOnce(failureOf(error))
}

/** What the server refuses has been shown as soon as its answer came. */
function tellOnce(text: string) {
  if (!notices.some(({ message }) => message === text)) snackbar('提示', text)
}
