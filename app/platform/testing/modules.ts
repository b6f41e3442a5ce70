import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { JSHandle, Page } from 'playwright-core'
import { createServer } from 'vite'
import { Browser } from '#tests/support/browser.ts'
import { addFault, closeLater } from '#tests/support/scope.ts'

/** A browser with empty pages of one origin, into which a test loads single modules of the app. */
export async function openModules() {
  const profile = await mkdtemp(join(tmpdir(), 'modules-'))
  closeLater({ close: () => rm(profile, { recursive: true, force: true, maxRetries: 5 }) })
  const server = closeLater(await serveModules())
  return new Modules(closeLater(new Browser(profile)), server.resolvedUrls!.local[0]!)
}

class Modules {
  readonly browser: Browser
  private readonly address: string

  constructor(browser: Browser, address: string) {
    this.browser = browser
    this.address = address
  }

  /** Each page is a thread of its own. */
  async openPage() {
    const page = await (await this.browser.open()).newPage()
    page.on('pageerror', addFault)
    await page.route(this.address, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
    await page.goto(this.address)
    return page
  }

  /** `load<typeof import('./files.ts')>('/app/platform/files.ts')` opens a new page unless it is given one. */
  async load<Module>(path: string, page?: Page) {
    const home = page ?? (await this.openPage())
    return (await home.evaluateHandle(`import(${JSON.stringify(path)})`)) as JSHandle<Module>
  }
}

async function serveModules() {
  const server = await createServer({
    appType: 'custom',
    cacheDir: '.cache/modules',
    logLevel: 'error',
    optimizeDeps: { noDiscovery: true, include: ['exifreader', 'idb-keyval', 'temporal-polyfill/global'] },
    server: { port: 0, host: 'localhost', hmr: false, watch: null },
  })
  return server.listen()
}
