import { createServer } from 'vite'
import type { AddressInfo } from 'node:net'
import { openPhone } from './phone.ts'
import { closeLater } from './scope.ts'

type Remote<Module> = {
  [Name in keyof Module]: Module[Name] extends (...given: infer Given) => infer Result
    ? (...given: Given) => Promise<Awaited<Result>>
    : never
}

/** Runs a module's functions inside a phone's page: `openModule<typeof import('./x.ts')>('/app/store/x.ts')`. */
export async function openModule<Module>(path: string, options?: { alone?: boolean }) {
  const phone = await openPhone(await serveModules(), options)
  const call = (name: string, given: unknown[]) =>
    phone.page.evaluate(`import('${path}').then((module) => module.${name}(...${JSON.stringify(given)}))`)
  const module = new Proxy({}, { get: (_, name: string) => (...given: unknown[]) => call(name, given) })
  return { phone, module: module as Remote<Module> }
}

/** Serves the sources behind an empty page. Nothing is bundled beforehand, so that no page reloads in a test. */
export async function serveModules() {
  const server = await createServer({
    appType: 'custom',
    logLevel: 'warn',
    server: { port: 0, host: 'localhost', watch: null, ws: false },
    optimizeDeps: { noDiscovery: true },
    plugins: [{
      name: 'empty-page',
      configureServer: ({ middlewares }) => {
        middlewares.use((req, res, next) => {
          if (req.url === '/') res.setHeader('Content-Type', 'text/html').end('<!doctype html><body></body>')
          else next()
        })
      },
    }],
  })
  await closeLater(server).listen()
  return server.httpServer!.address() as AddressInfo
}
