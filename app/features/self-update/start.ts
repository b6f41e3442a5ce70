import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { RespUpgradeTips } from './resp-upgrade-tips.ts'

/** Each notice is shown, one after the other. What shows them comes with the first. */
export const start = () =>
  WebSocketController.businessInstance.addListener(RespUpgradeTips, async (tips) => {
    const { showFeatureIntroView } = await import('./show-feature-intro-view.ts')
    await showFeatureIntroView(tips)
  })
