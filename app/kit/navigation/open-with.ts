import { clock } from '#app/base/clock.ts'
import { closeAllDialogs, showProgressDialog } from '../feedback/progress.ts'
import { tellNotLoaded } from './not-loaded.ts'

/** In milliseconds: what is on the phone is here by then, and nothing needs to be shown. */
const soon = 100

let count = 0
let isWaiting = false

/**
 * Opens what was tapped with code that may still be to come. Until then the user sees that his tap counted, no other one
 * gets through, and he can go back. Answers nothing when he does, when the code doesn't come, and to the other tap.
 */
export async function openWith<Code extends object, Answer>(
  load: () => Promise<Code>,
  open: (code: Code) => Answer,
): Promise<Awaited<Answer> | undefined> {
  const code = isWaiting ? undefined : await waitFor(load)
  return code && (await open(code))
}

async function waitFor<Code>(load: () => Promise<Code>) {
  const dialogId = `code ${++count}`
  const { promise: left, resolve } = Promise.withResolvers<undefined>()
  const show = () => showProgressDialog({ dialogId, isClear: true, onDismiss: () => resolve(undefined) })
  const cancel = clock.after(soon, show)
  isWaiting = true
  try {
    return await Promise.race([load(), left])
  } catch (error) {
    return tellNotLoaded(error)
  } finally {
    isWaiting = false
    cancel()
    closeAllDialogs(dialogId)
  }
}
