import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'

/** Lets the user choose how the timeline shows records; the sample shows him. Nothing when he doesn't confirm a choice. */
export const showListSelectorTipView = (record: DbMenstruation, page: BaseController) =>
  openWith(() => import('./ListSelectorTipView.vue'), ({ default: view }) => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    return showOverlayDialog(view, { props: { record, page }, isBlur: true, isFill: true })
  })
