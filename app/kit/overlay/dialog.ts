import type { Component } from 'vue'
import { BaseController, make } from '../controller.ts'
import { onBackPress } from '../navigation/back.ts'
import type { AnswerOf } from '../navigation/page.ts'
import { insertOverlay } from './layer.ts'
import OverlayDialog from './OverlayDialog.vue'

export interface OverlayDialogOptions {
  props?: Record<string, unknown>
  /** Gives the caller the means to hide and close the dialog, before it is shown. */
  createController?: (controller: OverlayDialogController) => void
  isBlur?: boolean
  /** The content takes the whole screen instead of its top edge. */
  isFill?: boolean
  /** A dimmed layer that closes the dialog when it is touched; there is one unless this is false. */
  isMask?: boolean
  maskColor?: string
  /** Where the content stands, at its own size. */
  rect?: { left: number; top: number }
  /** The back button does nothing as long as the dialog is open. */
  isBusy?: boolean
}

export class OverlayDialogController extends BaseController {
  hidden = false
  private readonly completed = Promise.withResolvers<unknown>()

  get result() {
    return this.completed.promise
  }

  /** Only the first result counts. */
  onCloseWindow(result?: unknown) {
    this.completed.resolve(result)
    this.close()
  }

  /** Keeps the dialog as it is, unseen, until `onShow`. */
  onHide() {
    this.hidden = true
  }

  onShow() {
    this.hidden = false
  }

  override onClose() {
    this.completed.resolve(undefined)
  }
}

/**
 * Shows the content above all pages and answers with what it closes with: it emits `close`,
 * or uses the `controller` that it gets as a prop.
 */
export function showOverlayDialog<C extends Component>(content: C, options: OverlayDialogOptions = {}) {
  const controller = make(OverlayDialogController)
  options.createController?.(controller)
  const isModal = (options.isMask ?? true) || options.isFill
  const close = () => controller.onCloseWindow()
  const { overlay, remove } = insertOverlay(OverlayDialog, { props: { controller, content, options }, isModal, close })
  controller.own(remove)
  controller.addEver(() => controller.hidden, (hidden) => (overlay.hidden = hidden))
  controller.own(onBackPress(() => back(controller, options)))
  return controller.result as Promise<AnswerOf<C> | undefined>
}

function back(controller: OverlayDialogController, { isBusy }: OverlayDialogOptions) {
  if (controller.hidden) return false
  if (!isBusy) controller.onCloseWindow()
  return true
}
