import type { AddressInfo } from 'node:net'
import { createServer, type Plugin } from 'vite'

const emptyPage: Plugin = {
  name: 'empty-page',
  configureServer: ({ middlewares }) => {
    middlewares.use((req, res, next) => {
      if (req.url === '/') res.setHeader('Content-Type', 'text/html').end('<!doctype html><body></body>')
      else next()
    })
  },
}

/** Serves the sources behind an empty page. Nothing is bundled while a test runs, so that no page reloads. */
export async function serveSources() {
  const server = await createServer({
    appType: 'custom',
    cacheDir: '.cache/modules',
    logLevel: 'warn',
    server: { port: 0, host: 'localhost', hmr: false, watch: null, ws: false },
    optimizeDeps: { noDiscovery: true, include: ['exifreader'] },
    plugins: [emptyPage],
  })
  await server.listen()
  return { port: (server.httpServer!.address() as AddressInfo).port, close: () => server.close() }
}
