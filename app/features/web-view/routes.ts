import type { NamedPages } from '#app/kit/navigation/routes.ts'

const webView = () => import('./web-view-page.ts').then(({ webViewPage }) => webViewPage)

export const pages: NamedPages = {
  '/webview': webView,
  '/home/big-event/web-borwser': webView,
  '/home/profile/web-borwser': webView,
}
