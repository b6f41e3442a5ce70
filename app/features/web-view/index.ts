export { getHelpTagUrl } from './web-address.ts'
export type { WebParam } from './web-controller.ts'
export { showWebView } from './web-view-page.ts'
