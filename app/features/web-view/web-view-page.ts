import { definePage } from '#app/kit/navigation/page.ts'
import { WebController } from './web-controller.ts'

export const webViewPage = definePage({
  name: '/webview',
  controller: WebController,
  view: () => import('./TindraWebView.vue'),
})
