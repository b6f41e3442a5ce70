import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { connectivity } from './connectivity.ts'

const firstPause = 2000
/** In milliseconds: the user waits for the answer. */
const patience = 3000

let kept: Promise<void> | undefined

/** The files of this page's version stay on the phone until it closes, however many newer ones take over meanwhile. */
export const holdAppFiles = () =>
  void navigator.locks.request(import.meta.url, { mode: 'shared' }, () => new Promise<never>(() => {}))

/** Whether the server has another version by now, and this page's files can't be had any more. */
export async function areAppFilesGone() {
  const ask = { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(patience) } as const
  const replies = await Promise.all(centralFiles().map((path) => fetch(path, ask).catch(() => undefined)))
  return replies.some((reply) => reply?.status === 404)
}

/** Whatever changes, one of them has another name then. */
function centralFiles() {
  const map = document.querySelector('script[type=importmap]')?.textContent ?? '{"imports":{}}'
  return Object.values((JSON.parse(map) as { imports: Record<string, string> }).imports)
}

/** Resolves when the phone has all files of the newest version, and so opens the app without network. */
export const keepAppFiles = () => (kept ??= import.meta.env.PROD && 'serviceWorker' in navigator ? keep() : Promise.resolve())

/** What has come stays: after a break it goes on from there. A phone that is full asks ever more seldom. */
async function keep() {
  for (let pause = firstPause; !(await tryToKeep()); pause *= 2) await nextChance(pause)
}

async function tryToKeep() {
  try {
    const registration = await navigator.serviceWorker.register('/service-worker.js')
    if (!registration.installing) await registration.update()
    const { installing, waiting, active } = registration
    if (installing) return await isInstalled(installing)
    return waiting !== null || active === null || (await isWhole(active))
  } catch (error) {
    debugLog('The newest version could not be fetched', { error, tag: 'start' })
    return false
  }
}

const isInstalled = (worker: ServiceWorker) =>
  new Promise<boolean>((done) => {
    worker.addEventListener('statechange', () => done(worker.state !== 'redundant'), { once: true })
  })

/** The worker fetches what is lost. */
function isWhole(worker: ServiceWorker) {
  const { port1, port2 } = new MessageChannel()
  worker.postMessage('', [port2])
  return new Promise<boolean>((done) => (port1.onmessage = ({ data }) => done(data as boolean)))
}

function nextChance(pause: number) {
  const { promise, resolve } = Promise.withResolvers<void>()
  const cancels = [clock.after(pause, resolve), connectivity.onChange((isOnline) => isOnline && resolve())]
  return promise.finally(() => cancels.forEach((cancel) => cancel()))
}
