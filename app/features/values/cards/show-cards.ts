import type { AppsContextSharedQuantity } from '#app/data/menstruation/values/shared-quantity.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import BottomCardView from './BottomCardView.vue'

/** Everything that the assistant found in a record and put on cards. */
export const showBottomCardView = (quantities: readonly AppsContextSharedQuantity[]) =>
  showPlatformModalBottomSheet(BottomCardView, { props: { quantities } })
