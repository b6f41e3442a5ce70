/*
 * Opens sheets, dialogs and the waiting display on request and collects what each was closed with
 * in one list, in the order of closing. `openPage` comes first, as it starts the app and puts a
 * page beneath them.
 */
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { dismissProgressDialog, showProgressDialog } from '../../feedback/progress.ts'
import { systemBack } from '../../navigation/back.ts'
import { push } from '../../navigation/stack.ts'
import { showPlatformModalBottomSheet } from '../../sheet/sheet.ts'
import { openApp } from '../../testing/open-app.ts'
import { showOverlayDialog, type OverlayDialogController } from '../dialog.ts'
import { closeOverlays } from '../layer.ts'
import ChoiceView from './ChoiceView.vue'

export { closeOverlays, dismissProgressDialog, showProgressDialog, systemBack }

const answers: unknown[] = []
export const readAnswers = () => answers
/**
 * Empties the array in place, because every pending `then` pushes into this same one.
 */
export const forgetAnswers = () => void answers.splice(0)

export function openPage() {
  openApp()
  void push(ChoiceView, { props: { choices: ['页面'] } }).then((answer) => answers.push(answer))
}

export function askInSheet(choices: string[], useQueue = false) {
  void showPlatformModalBottomSheet(ChoiceView, { props: { choices }, useQueue }).then((answer) => answers.push(answer))
}

/**
 * Holds the latest dialog only; `hide` and `show` need an `askAbove` before them.
 */
let dialog: OverlayDialogController

export function askAbove(choices: string[]) {
  const createController = (controller: OverlayDialogController) => (dialog = controller)
  void showOverlayDialog(ChoiceView, { props: { choices }, createController }).then((answer) => answers.push(answer))
}

const stopped = new ManualClock('2024-03-05T08:00')

/** The user may leave the waiting. Time stands still until `passTime`. */
export function startWaiting() {
  // Must come before the dialog is shown, so that its waiting is measured on the stopped clock
  // from the start.
  setClock(stopped)
  void showProgressDialog({ onDismiss: () => answers.push('left') })
}

export async function passTime() {
  await stopped.advance(1000)
  setClock()
}

export const hide = () => dialog.onHide()
export const show = () => dialog.onShow()
