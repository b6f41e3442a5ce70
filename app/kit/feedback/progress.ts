import { painted } from '../frames.ts'
import { showOverlayDialog, type OverlayDialogController } from '../overlay/dialog.ts'
import ProgressDialog from './ProgressDialog.vue'

const open = new Map<unknown, OverlayDialogController>()

interface ProgressOptions {
  /** Lets the caller close just this one. */
  dialogId?: string
  /** With it a tap anywhere ends the waiting. */
  onDismiss?: () => void
}

/** Shows that the app is at work; resolves when the user sees it. */
export async function showProgressDialog({ dialogId, onDismiss }: ProgressOptions = {}) {
  const key = dialogId ?? Symbol()
  const dismiss = onDismiss && (() => (onDismiss(), closeDialog(key)))
  showOverlayDialog(ProgressDialog, {
    props: { dismiss },
    isFill: true,
    isBusy: !onDismiss,
    createController(controller) {
      open.set(key, controller)
      controller.own(() => open.delete(key))
    },
  })
  await painted()
}

/** Without an id: all progress dialogs. */
export function closeAllDialogs(dialogId?: string) {
  for (const key of dialogId === undefined ? [...open.keys()] : [dialogId]) closeDialog(key)
}

export const dismissProgressDialog = () => closeAllDialogs()

const closeDialog = (key: unknown) => open.get(key)?.onCloseWindow()
