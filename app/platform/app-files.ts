import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { connectivity } from './connectivity.ts'

const firstPause = 2000

let kept: Promise<void> | undefined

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
    return !registration.installing || (await isInstalled(registration.installing))
  } catch (error) {
    debugLog('The newest version could not be fetched', { error, tag: 'start' })
    return false
  }
}

const isInstalled = (worker: ServiceWorker) =>
  new Promise<boolean>((done) => {
    worker.addEventListener('statechange', () => done(worker.state !== 'redundant'), { once: true })
  })

function nextChance(pause: number) {
  const { promise, resolve } = Promise.withResolvers<void>()
  const cancels = [clock.after(pause, resolve), connectivity.onChange((isOnline) => isOnline && resolve())]
  return promise.finally(() => cancels.forEach((cancel) => cancel()))
}
