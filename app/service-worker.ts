// Keeps the app's own files, so that it opens without network. Each version has a cache of its own, filled whole
// or not at all: every file must have the hash that the build noted.
declare const __BUILD__: { version: string; files: Record<string, string> }

const worker = globalThis as unknown as ServiceWorkerGlobalScope
const { version, files } = __BUILD__

worker.addEventListener('install', (event) => event.waitUntil(keepFiles()))
worker.addEventListener('activate', (event) => event.waitUntil(takeOver()))
worker.addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url)
  if (event.request.method === 'GET' && origin === location.origin && isOurs(pathname)) {
    event.respondWith(answer(event.request, pathname))
  }
})

const isOurs = (path: string) => path in files || path.startsWith('/code/')

async function keepFiles() {
  const requests = Object.entries(files).map(
    ([path, integrity]) => new Request(path, { integrity, cache: 'no-cache' }),
  )
  await (await caches.open(version)).addAll(requests)
  await worker.skipWaiting()
}

/** A page that is still open goes on with the version it began with. */
async function takeOver() {
  for (const name of (await caches.keys()).slice(0, -2)) await caches.delete(name)
  await worker.clients.claim()
}

async function answer(request: Request, path: string) {
  const kept = (await (await caches.open(version)).match(path)) ?? (await caches.match(path))
  return kept ?? fetch(request)
}

worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(event.notification.tag))
})

/** The app hears which notification was tapped, also when that starts it. */
async function openApp(tapped: string) {
  const [page] = await worker.clients.matchAll({ type: 'window' })
  if (!page) return void (await worker.clients.openWindow(`/?tapped=${tapped}`))
  page.postMessage({ tapped })
  await page.focus()
}
