// Keeps the app's own files, so that it opens without network. Each version has a cache of its own, and takes over
// once that is whole: every file must have the hash that the build noted.
interface Parcel {
  address: string
  integrity: string
  paths: string[]
}

declare const __BUILD__: { version: string; files: Record<string, string>; parcels: Parcel[] }

const worker = globalThis as unknown as ServiceWorkerGlobalScope
const { version, files, parcels } = __BUILD__
const start = '/'

worker.addEventListener('install', (event) => {
  event.waitUntil(keepFiles().then(() => worker.skipWaiting()))
  leaveToBrowser(event)
})
worker.addEventListener('activate', (event) => event.waitUntil(takeOver()))
worker.addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url)
  if (event.request.method !== 'GET' || origin !== location.origin || !isOurs(pathname)) return
  event.respondWith(find(pathname).then((file) => file ?? fetch(event.request)))
})
worker.addEventListener('message', (event) => event.waitUntil(answer(event.ports[0]!)))

interface Route {
  condition: { urlPattern: string }
  source: 'cache' | { cacheName: string }
}

/**
 * Where it can, the browser takes kept files out of the cache without asking: what a page needs would else wake this worker
 * when it is to give way to the next one, which then waits for half a minute and more.
 */
function leaveToBrowser(event: ExtendableEvent & { addRoutes?(routes: Route[]): Promise<void> }) {
  const routes: Route[] = [
    { condition: { urlPattern: '/code/*' }, source: 'cache' },
    { condition: { urlPattern: '/assets/*' }, source: { cacheName: version } },
  ]
  if (event.addRoutes) event.waitUntil(event.addRoutes(routes))
}

const isOurs = (path: string) => path in files || path.startsWith('/code/')

/** An open app asks whether the files are still here: browsers may delete them, and install no version twice. */
async function answer(port: MessagePort) {
  try {
    if (!(await find(start))) await keepFiles()
    port.postMessage(true)
  } catch (error) {
    console.error('The lost files could not be fetched', error)
    port.postMessage(false)
  }
}

/**
 * Each file is kept as it comes, and the next try goes on from there. The page itself comes last: a cache that has it is
 * whole. One thing is fetched after another, so that the user gets what he taps meanwhile.
 */
async function keepFiles() {
  try {
    await fetchFiles()
  } catch (error) {
    // On a full phone, what the user writes needs the room more.
    if ((error as Error).name === 'QuotaExceededError') await caches.delete(version)
    throw error
  }
}

async function fetchFiles() {
  const cache = await caches.open(version)
  const missing = new Set(Object.keys(files))
  for (const { url } of await cache.keys()) missing.delete(new URL(url).pathname)
  await takeFromOthers(cache, missing)
  for (const parcel of parcels) if (isWorthIt(parcel, missing)) await unpack(parcel, cache, missing)
  for (const path of missing) if (path !== start) await cache.add(requestFor(path, files[path]!))
  if (missing.has(start)) await cache.add(requestFor(start, files[start]!))
}

const requestFor = (path: string, integrity: string) =>
  new Request(path, { integrity, cache: 'no-cache', priority: 'low' })

/** Versions have most files in common. Of one that never became whole nothing else is needed. */
async function takeFromOthers(cache: Cache, missing: Set<string>) {
  for (const name of await caches.keys()) {
    if (name === version) continue
    const other = await caches.open(name)
    for (const path of missing) {
      const file = path !== start && (await other.match(path))
      if (!file || (await integrityOf(file.clone())) !== files[path]) continue
      await cache.put(path, file)
      missing.delete(path)
    }
    if (!(await other.match(start))) await caches.delete(name)
  }
}

async function integrityOf(file: Response) {
  const hash = await crypto.subtle.digest('SHA-256', await file.arrayBuffer())
  return `sha256-${btoa(String.fromCharCode(...new Uint8Array(hash)))}`
}

/** A few files come sooner one by one. */
const isWorthIt = ({ paths }: Parcel, missing: Set<string>) =>
  paths.filter((path) => missing.has(path)).length > paths.length / 4

/** Keeps each file as the server would have answered with it. */
async function unpack({ address, integrity }: Parcel, cache: Cache, missing: Set<string>) {
  const reply = await fetch(requestFor(address, integrity))
  const contents = (await reply.json()) as [path: string, type: string, text: string][]
  const headers = new Headers(reply.headers)
  for (const name of ['Content-Encoding', 'Content-Length', 'ETag']) headers.delete(name)
  for (const [path, type, text] of contents) {
    headers.set('Content-Type', type)
    await cache.put(path, new Response(text, { headers }))
    missing.delete(path)
  }
}

/**
 * A page goes on with the version it began with for as long as it is open. The last version stays in any case: a page may
 * just be opening with it.
 */
async function takeOver() {
  const others = (await caches.keys()).filter((name) => name !== version)
  for (const name of others.slice(0, -1)) if (!(await isInUse(name))) await caches.delete(name)
  await worker.clients.claim()
}

/** Each page holds a lock with the address of its code. */
async function isInUse(name: string) {
  const cache = await caches.open(name)
  const { held = [] } = await navigator.locks.query()
  const found = await Promise.all(held.map((lock) => cache.match(lock.name!)))
  return found.some(Boolean)
}

/** Code of another version is asked for by pages that began with that; its name tells what is in it. */
async function find(path: string) {
  try {
    return await caches.match(path, path in files ? { cacheName: version } : {})
  } catch (error) {
    console.error('A kept file could not be read', error)
    return undefined
  }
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
