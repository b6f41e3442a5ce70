import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'

/** Lets the user choose how the timeline shows records; the sample shows him. Nothing when he doesn't confirm a choice. */
export async function showListSelectorTipView(record: DbMenstruation, page: BaseController) {
  const { default: view } = await import('./ListSelectorTipView.vue')
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  return showOverlayDialog(view, { props: { record, page }, isBlur: true, isFill: true })
}
