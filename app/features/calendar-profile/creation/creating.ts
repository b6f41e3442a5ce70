import DialogFrame from '#app/kit/dialog/DialogFrame.vue'
import { open } from '#app/kit/navigation/stack.ts'
import CreatingDialog from './CreatingDialog.vue'

/** Shows that the server is at work. Only the back button closes it before the end: the user leaves. */
export function showCreating(leave: () => void) {
  const dialog = open(CreatingDialog, {}, { frame: DialogFrame, frameProps: { isPersistent: true } })
  let hasEnded = false
  void dialog.result.then(() => hasEnded || leave())
  return {
    end() {
      hasEnded = true
      dialog.close()
    },
  }
}
