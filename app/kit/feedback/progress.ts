import { painted } from '../frames.ts'
import { showOverlayDialog, type OverlayDialogController } from '../overlay/dialog.ts'
import ProgressDialog from './ProgressDialog.vue'

const open = new Map<unknown, OverlayDialogController>()

interface ProgressOptions {
  /** Lets the caller close just this one. */
  dialogId?: string | symbol
  /** With it the user can end the waiting, by a tap anywhere or the back button. */
  onDismiss?: () => void
  /** The page stays as bright as it is, and further taps don't end the waiting: the back button does. */
  isClear?: boolean
}

/** Shows that the app is at work; resolves when the user sees it. */
export async function showProgressDialog({ dialogId, onDismiss, isClear = false }: ProgressOptions = {}) {
  const key = dialogId ?? Symbol()
  const closed = showOverlayDialog(ProgressDialog, {
    props: { canBeLeft: onDismiss !== undefined && !isClear },
    isFill: true,
    isMask: !isClear,
    isBusy: !onDismiss,
    createController(controller) {
      open.set(key, controller)
      controller.own(() => open.delete(key))
    },
  })
  void closed.then((isOver) => isOver || onDismiss?.())
  await painted()
}

/** Shows that the app is at work until that is done, however it ends. */
export async function atWork<T>(work: () => Promise<T>, { onDismiss }: Pick<ProgressOptions, 'onDismiss'> = {}) {
  const dialogId = Symbol()
  await showProgressDialog({ dialogId, onDismiss })
  try {
    return await work()
  } finally {
    closeAllDialogs(dialogId)
  }
}

/** Without an id: all progress dialogs. */
export function closeAllDialogs(dialogId?: string | symbol) {
  for (const key of dialogId === undefined ? [...open.keys()] : [dialogId]) closeDialog(key)
}

export const dismissProgressDialog = () => closeAllDialogs()

const closeDialog = (key: unknown) => open.get(key)?.onCloseWindow(true)
