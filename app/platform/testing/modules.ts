/*
 * Starts one Vite server per process and opens blank pages on its address, into which tests import
 * single modules. `openModules` picks the shared browser or one with its own profile, and
 * registers the returned object for closing later. The server itself has no closing step here.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { JSHandle, Page } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'
import { Browser } from '#tests/support/browser.ts'
import { addFault, closeLater } from '#tests/support/scope.ts'

const emptyPage = { contentType: 'text/html', body: '<!doctype html>' }

/** All test files of one process share these. */
const shared = new Browser()
/**
 * A promise, so that calls made before the server is up wait for the same one.
 */
let server: Promise<ViteDevServer> | undefined

/** Empty pages into which a test loads single modules. Only those that are `alone` can be killed. */
export async function openModules({ alone = false } = {}) {
  const { resolvedUrls } = await (server ??= serveModules())
  const browser = alone ? await ownBrowser() : shared
  return closeLater(new Modules(browser, resolvedUrls!.local[0]!))
}

class Modules {
  readonly browser: Browser
  private readonly address: string
  private readonly pages: Page[] = []

  constructor(browser: Browser, address: string) {
    this.browser = browser
    this.address = address
  }

  /** Each page is a thread of its own. */
  async openPage() {
    const page = await (await this.browser.open()).newPage()
    this.pages.push(page)
    page.on('pageerror', addFault)
    // Only the address itself gets the empty page; module requests still reach Vite, and imports
    // resolve against its origin.
    await page.route(this.address, (route) => route.fulfill(emptyPage))
    await page.goto(this.address)
    return page
  }

  /** `load<typeof import('./files.ts')>('/app/platform/files.ts')` opens a new page unless given one. */
  async load<Module>(path: string, page?: Page) {
    const home = page ?? (await this.openPage())
    // Passed as a string, the import runs in the page as written; `JSON.stringify` quotes the
    // path.
    return (await home.evaluateHandle(`import(${JSON.stringify(path)})`)) as JSHandle<Module>
  }

  async close() {
    // Closes just the pages opened here, as other tests may be using the shared browser.
    for (const page of this.pages) await page.close()
    await this.browser.forget(this.address)
  }
}

async function ownBrowser() {
  const profile = await mkdtemp(join(tmpdir(), 'modules-'))
  closeLater({ close: () => rm(profile, { recursive: true, force: true, maxRetries: 5 }) })
  return closeLater(new Browser(profile))
}

async function serveModules() {
  // Port 0 takes any free port. Without discovery only the listed packages are bundled beforehand,
  // so a newly met import can't set off a reload in mid-test.
  const server = await createServer({
    appType: 'custom',
    cacheDir: '.cache/modules',
    logLevel: 'error',
    optimizeDeps: { noDiscovery: true, include: ['exifreader', 'idb-keyval', 'temporal-polyfill/global'] },
    server: { port: 0, host: 'localhost', hmr: false, watch: null },
  })
  await server.listen()
  // Lets the process exit although the server is still listening.
  server.httpServer!.unref()
  return server
}
