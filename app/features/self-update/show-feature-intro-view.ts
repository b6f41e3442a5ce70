/*
 * Shows a notice's pages in a queued bottom sheet; the view is loaded along with it.
 */
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import FeatureIntroView from './FeatureIntroView.vue'
import type { RespUpgradeTips } from './resp-upgrade-tips.ts'

export const showFeatureIntroView = (tips: RespUpgradeTips) =>
  showPlatformModalBottomSheet(FeatureIntroView, { props: { tips }, useQueue: true })
