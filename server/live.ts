import type { Server } from 'node:http'
import { createServer } from 'vite'

/** Takes the place of a built app's service worker that an earlier start on this address left behind. */
const retiringWorker = `
addEventListener('install', () => skipWaiting())
addEventListener('activate', async () => {
  for (const name of await caches.keys()) await caches.delete(name)
  await registration.unregister()
  for (const client of await clients.matchAll()) await client.navigate(client.url)
})`

/** Serves the sources themselves; an open page follows every change. */
export async function serveSources(server: Server) {
  const vite = await createServer({
    server: { middlewareMode: true, ws: { server } },
    plugins: [{
      name: 'retire-service-worker',
      configureServer: ({ middlewares }) => {
        middlewares.use('/service-worker.js', (_req, res) => {
          res.setHeader('Content-Type', 'text/javascript').end(retiringWorker)
        })
      },
    }],
  })
  return { handle: vite.middlewares, close: () => vite.close() }
}
