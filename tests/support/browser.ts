import { chromium, type BrowserContext } from 'playwright-core'
import { findBrowser } from './installed-browser.ts'
import { limits } from './limits.ts'

const flags = ['--disable-gpu', '--disable-quic', '--disable-background-networking', '--disable-component-update']
const phoneSettings = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
}

/** A browser process with a profile on disk; a profile that it is given outlives the process. */
export class Browser {
  private readonly profile: string
  private context: Promise<BrowserContext> | undefined

  constructor(profile = '') {
    this.profile = profile
  }

  open() {
    return (this.context ??= this.launch())
  }

  /** In a window of its own: pages behind others would answer a touch only once a second. */
  async newPage() {
    const context = await this.open()
    const session = await context.browser()!.newBrowserCDPSession()
    const opened = context.waitForEvent('page')
    await session.send('Target.createTarget', { url: 'about:blank', newWindow: true })
    await session.detach()
    return opened
  }

  private async launch() {
    const settings = { ...phoneSettings, executablePath: findBrowser(), args: flags }
    const context = await chromium.launchPersistentContext(this.profile, settings)
    context.setDefaultTimeout(limits.wait)
    context.on('close', () => (this.context = undefined))
    return context
  }

  /** Ends the process as a phone does that needs its memory: nothing is written any more. */
  async kill() {
    const context = await this.open()
    const session = await context.browser()!.newBrowserCDPSession()
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    const closed = context.waitForEvent('close')
    process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL')
    await closed
  }

  /** Forgets all that pages of this address stored. */
  async forget(origin: string) {
    const context = await this.open()
    const session = await context.newCDPSession(context.pages()[0]!)
    await session.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
    await session.detach()
  }

  async close() {
    await (await this.context)?.close()
  }
}
