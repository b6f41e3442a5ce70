import type { AppsContextSharedQuantity } from '#app/data/menstruation/values/shared-quantity.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'

const cardsPage = definePage({ name: 'value-cards', view: () => import('./BottomCardView.vue') })

/** Everything that the assistant found in a record and put on cards. */
export const showBottomCardView = (quantities: readonly AppsContextSharedQuantity[]) =>
  showPlatformModalBottomSheet(cardsPage, { props: { quantities } })
