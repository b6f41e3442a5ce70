import { afterwards } from '#app/kit/afterwards.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { push } from '#app/kit/navigation/stack.ts'
import type { WebParam } from './web-controller.ts'

export { getHelpTagUrl } from './web-address.ts'
export type { WebParam }

export const WebPane = afterwards(async () => (await import('./WebPane.vue')).default)

/** Shows a web page inside the app, and answers when the user has left it. */
export const showWebView = (page: WebParam) =>
  openWith(() => import('./web-view-page.ts'), ({ webViewPage }) => push(webViewPage, { arguments: {}, argv: page }))
