import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'
import { Browser } from '#tests/support/browser.ts'
import { addFault, closeLater } from '#tests/support/scope.ts'

const pageOf = (file: string) => `<!doctype html>
  <html lang="zh-CN">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <div id="app"></div>
  <script type="module">
    import * as fixture from '/${file}'
    Object.assign(window, { fixture })
  </script>`

/** Answers every page with the fixture that its address names; modules come straight from their source. */
const fixtures = {
  name: 'fixtures',
  configureServer(server: ViteDevServer) {
    server.middlewares.use('/fixture/', async (request, response) => {
      response.setHeader('content-type', 'text/html')
      response.end(await server.transformIndexHtml('/', pageOf(request.url!.slice(1))))
    })
  },
}

/**
 * Opens a module on a phone's empty page. What the module exports is there as `fixture`:
 * `page.evaluate(() => fixture.openDiary())`, after `declare const fixture: typeof import('./diary.ts')`.
 */
export async function openFixture(file: string): Promise<Page> {
  const server = await createServer({
    plugins: [fixtures],
    cacheDir: '.cache/fixtures',
    logLevel: 'error',
    server: { port: 0, host: 'localhost', hmr: false, watch: null },
    optimizeDeps: { noDiscovery: true, include: [] },
  })
  closeLater(await server.listen())
  const context = await closeLater(new Browser()).open()
  const page = await context.newPage()
  page.on('pageerror', addFault)
  await page.goto(`http://localhost:${(server.httpServer!.address() as AddressInfo).port}/fixture/${file}`)
  await page.waitForFunction('window.fixture')
  return page
}
