import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { CDPSession, Page } from 'playwright-core'
import { Browser } from './browser.ts'
import { openLine } from './line.ts'
import { addFault, closeLater } from './scope.ts'

const pictures = '.cache/pictures'
/** Starting a browser takes seconds: all test files of one process share this one. */
const shared = new Browser()
let count = 0

export interface PhoneOptions {
  /** Has a browser of its own, and so can be killed. */
  alone?: boolean
}

/** Opens the app on a phone of its own: own storage, own network. */
export async function openPhone(system: { port: number }, { alone = false }: PhoneOptions = {}) {
  const profile = alone ? await mkdtemp(join(tmpdir(), 'phone-')) : ''
  const phone = closeLater(new Phone(await openLine(system), profile))
  await phone.open()
  return phone
}

/** Runs in the page before the app, which shows itself to journeys and keeps its files only once `keepApp` asks for that. */
function joinJourney() {
  const { serviceWorker } = navigator
  const wanted = Promise.withResolvers<void>()
  let tutorials: { set(isWanted: boolean): void }
  const phone = {
    get tutorials() {
      return tutorials
    },
    /** They lie over the page a second after it is there: journeys go without, unless they switch them on. */
    set tutorials(state) {
      tutorials = state
      tutorials.set(false)
    },
    async keepApp() {
      wanted.resolve()
      await serviceWorker.ready
      // A worker is called ready while it still takes over the page: without network that would get no files yet.
      if (!serviceWorker.controller)
        await new Promise((done) => serviceWorker.addEventListener('controllerchange', done, { once: true }))
    },
  }
  Object.assign(globalThis, { phone })
  if (!serviceWorker) return
  const register = serviceWorker.register.bind(serviceWorker)
  serviceWorker.register = (...given) => wanted.promise.then(() => register(...given))
}

export class Phone {
  page!: Page
  readonly console: string[] = []
  /** Tells it from the other phones of a test. */
  private readonly number = ++count
  private isOffline = false
  private readonly pages = new Map<Page, CDPSession>()
  private readonly line: Awaited<ReturnType<typeof openLine>>
  private readonly profile: string
  private readonly browser: Browser

  constructor(line: Phone['line'], profile: string) {
    this.line = line
    this.profile = profile
    this.browser = profile ? new Browser(profile) : shared
  }

  /** Opens the app, also again after it was left or killed. */
  async open() {
    await this.page?.close()
    this.page = await this.openPage()
  }

  /** Opens the app beside itself, as in another tab. */
  async openPage() {
    const page = await this.browser.newPage()
    page.on('pageerror', addFault)
    page.on('console', (message) => this.console.push(`${message.type()}: ${message.text()}`))
    await page.addInitScript(joinJourney)
    this.pages.set(page, await page.context().newCDPSession(page))
    page.on('close', () => this.pages.delete(page))
    await this.tellNetwork()
    await page.goto(this.line.address)
    return page
  }

  /** Waits until it has all files of the app: without them it can't open offline what it hasn't opened yet. */
  async keepApp() {
    await this.page.evaluate('phone.keepApp()')
  }

  async goOffline() {
    this.isOffline = true
    this.line.cut()
    await this.tellNetwork()
  }

  /** As in a tunnel: the phone still takes itself for connected. */
  goSilent() {
    this.line.silence()
  }

  async goOnline() {
    this.isOffline = false
    this.line.mend()
    await this.tellNetwork()
  }

  private async tellNetwork() {
    const speed = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
    for (const session of this.pages.values()) {
      await session.send('Network.enable')
      await session.send('Network.emulateNetworkConditions', { offline: this.isOffline, ...speed })
    }
  }

  /** Ends all its processes at once; `open` starts it again with what was stored. */
  async kill() {
    if (!this.profile) throw new Error('Open this phone with { alone: true }, or others die with it.')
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
    const picture = this.page.isClosed() ? 'closed' : await this.picture(`${test} ${this.number}`)
    console.log(`Phone at the end of "${test}": ${picture}\n${this.console.slice(-30).join('\n')}`)
  }

  async close() {
    for (const page of this.pages.keys()) await page.close()
    await this.line.close()
    await (this.profile ? this.closeBrowser() : shared.forget(this.line.address))
  }

  private async closeBrowser() {
    await this.browser.close()
    await rm(this.profile, { recursive: true, force: true, maxRetries: 5 })
  }
}
