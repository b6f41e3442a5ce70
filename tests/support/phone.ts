import { mkdir } from 'node:fs/promises'
import type { CDPSession, Page } from 'playwright-core'
import { Browser } from './browser.ts'
import { openLine } from './line.ts'
import { addFault, closeLater } from './scope.ts'

const pictures = '.cache/pictures'
const shared = closeLater(new Browser())

/** Opens the app on a phone of its own: own storage, own network. Only one that is `alone` can be killed. */
export async function openPhone(system: { port: number }, { alone = false } = {}) {
  const phone = closeLater(new Phone(await openLine(system), alone ? new Browser() : shared))
  await phone.open()
  return phone
}

export class Phone {
  page!: Page
  readonly console: string[] = []
  private isOffline = false
  private session!: CDPSession
  private readonly line: Awaited<ReturnType<typeof openLine>>
  private readonly browser: Browser

  constructor(line: Phone['line'], browser: Browser) {
    this.line = line
    this.browser = browser
  }

  /** Opens the app, also again after it was left or killed. */
  async open() {
    await this.page?.close()
    const context = await this.browser.open()
    this.page = await context.newPage()
    this.page.on('pageerror', addFault)
    this.page.on('console', (message) => this.console.push(`${message.type()}: ${message.text()}`))
    this.session = await context.newCDPSession(this.page)
    await this.tellNetwork()
    await this.page.goto(this.line.address)
  }

  async goOffline() {
    this.isOffline = true
    this.line.cut()
    await this.tellNetwork()
  }

  async goOnline() {
    this.isOffline = false
    this.line.mend()
    await this.tellNetwork()
  }

  private async tellNetwork() {
    const speed = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
    await this.session.send('Network.enable')
    await this.session.send('Network.emulateNetworkConditions', { offline: this.isOffline, ...speed })
  }

  /** Ends all its processes at once; `open` starts it again with what was stored. */
  async kill() {
    if (this.browser === shared) throw new Error('Open this phone with { alone: true }, or others die with it.')
    await this.browser.kill()
  }

  /** Takes a picture of the screen into a folder that git ignores, and answers with its path. */
  async picture(name: string) {
    await mkdir(pictures, { recursive: true })
    const path = `${pictures}/${name.replace(/[\\/:]/g, ' ')}.png`
    await this.page.screenshot({ path })
    return path
  }

  async explain(test: string) {
    const picture = this.page.isClosed() ? 'closed' : await this.picture(test)
    console.log(`Phone at the end of "${test}": ${picture}\n${this.console.slice(-30).join('\n')}`)
  }

  async close() {
    await this.page.close()
    await this.line.close()
    await (this.browser === shared ? this.browser.forget(this.line.address) : this.browser.close())
  }
}
