import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { isDarkMode } from '#app/kit/theme/theme.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { addressToLoad } from './web-address.ts'
import { installBridge } from './bridge.ts'

export interface WebParam {
  url: string
  title?: string
}

export class WebController extends BaseController<WebParam | undefined> {
  url = ''
  title = ''
  isShowBar = true
  /** The address with the session in it: it leaves the frame nowhere, and no log has it. */
  source = ''
  readonly loading = new MoreRows(() => this.finished())
  private page = Promise.withResolvers<boolean>()

  /** Pages from elsewhere may refuse to be shown in another one, and nobody learns of it. */
  get isForeign() {
    return URL.parse(this.source)?.origin !== location.origin
  }

  override onInit() {
    if (this.argv) this.loadRequest(this.argv)
  }

  loadRequest({ url, title = '' }: WebParam) {
    this.url = url
    this.title = title
    this.isShowBar = url.indexOf('hideBar') < 1
    this.source = addressToLoad(url, UserSession.instance.sessionId) ?? ''
    if (this.source) void this.loading.load()
  }

  /**
   * A browser lets the app into its own pages alone: only these get the bridge, and only of these it learns that they
   * didn't come. Where a foreign page leads can't be seen or refused.
   */
  onPageFinished(frame: HTMLIFrameElement) {
    const page = frame.contentDocument && frame.contentWindow
    if (page) this.receive(page)
    this.page.resolve(this.isForeign || Boolean(page && isFound(page)))
  }

  private receive(page: Window) {
    installBridge(page, { close: () => this.popAndBack(), version: () => UserSession.instance.appVersion })
    // By itself it follows the phone, not the theme that the user has chosen here.
    page.document.documentElement.style.colorScheme = isDarkMode() ? 'dark' : 'light'
  }

  private async finished() {
    this.page = Promise.withResolvers()
    if (!(await this.page.promise)) throw new Error('The page did not come')
    return false
  }
}

function isFound({ performance }: Window) {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return !((visit?.responseStatus ?? 0) >= 400)
}
