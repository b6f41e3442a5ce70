import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { WebController, type WebParam } from './web-controller.ts'

export const webViewPage = definePage({
  name: '/webview',
  controller: WebController,
  view: () => import('./TindraWebView.vue'),
})

/** Shows a web page inside the app, and answers when the user has left it. */
export const showWebView = (page: WebParam) => push(webViewPage, { argv: page })
