/*
 * Runs a Vite server that hands out source modules one by one, and answers two paths itself: an
 * empty page to import them into, and the built app.
 */
import type { AddressInfo } from 'node:net'
import { createServer, type Plugin } from 'vite'
import { buildApp } from '#server/build.ts'

/**
 * Keeps the promise rather than the text, so requests that come during the build share it.
 */
let built: Promise<string> | undefined

const answers: Record<string, () => string | Promise<string>> = {
  '/': () => '<!doctype html><body></body>',
  '/built-app': () => (built ??= buildApp()),
}

const ownAnswers: Plugin = {
  name: 'own-answers',
  configureServer: ({ middlewares }) => {
    // Added directly, not in a returned function, so it runs before Vite's own middlewares.
    middlewares.use(async (req, res, next) => {
      // Matches the whole URL: with a query, even "/" goes on to Vite.
      const answer = answers[req.url!]
      if (!answer) return next()
      try {
        res.setHeader('Content-Type', 'text/html').end(await answer())
      } catch (error) {
        next(error)
      }
    })
  },
}

/** Serves the sources behind an empty page. Nothing is bundled while a test runs, so that no page reloads. */
export async function serveSources() {
  const server = await createServer({
    appType: 'custom',
    cacheDir: '.cache/modules',
    logLevel: 'warn',
    server: { port: 0, host: 'localhost', hmr: false, watch: null },
    optimizeDeps: { noDiscovery: true, include: ['exifreader', 'fast-diff', 'heic-decode', 'quill-delta'] },
    plugins: [ownAnswers],
  })
  await server.listen()
  return { port: (server.httpServer!.address() as AddressInfo).port, close: () => server.close() }
}
