import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import type { CountDownStyleBaseController } from '../cards/count-down-style-base-controller.ts'
import { CountDownStyleController } from './count-down-style-controller.ts'

const stylePage = definePage({
  name: 'card-style',
  controller: CountDownStyleController,
  view: () => import('./CountDownStyleView.vue'),
})

/** Lets the user try looks on the card behind the sheet; answers true when he wants none of them. */
export const showCardStyle = (card: CountDownStyleBaseController) =>
  showPlatformModalBottomSheet(stylePage, { prevController: card, argv: card, isClear: true, showHandbar: false })
