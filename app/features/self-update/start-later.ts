/*
 * Listens for upgrade notices on the business socket and opens a queued sheet for each; the view
 * is imported only when a notice arrives.
 */
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { RespUpgradeTips } from './resp-upgrade-tips.ts'

/** Each notice is shown, one after the other. */
export const start = () =>
  WebSocketController.businessInstance.addListener(RespUpgradeTips, async (tips) => {
    const { default: FeatureIntroView } = await import('./FeatureIntroView.vue')
    await showPlatformModalBottomSheet(FeatureIntroView, { props: { tips }, useQueue: true })
  })
