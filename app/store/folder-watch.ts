import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'

/** A private window gives up its files when nobody has asked for any in ten minutes. */
const pause = 2 * 60_000

/**
 * The user can clear the browser's data while the app is open. What is written from then on goes into files that
 * nobody will find again, and nothing tells so.
 */
export function watchFolder(directory: string, onGone: () => void): Cancel {
  const cancel = clock.every(pause, async () => {
    if (await isThere(directory)) return
    cancel()
    onGone()
  })
  return cancel
}

async function isThere(directory: string) {
  try {
    let folder = await navigator.storage.getDirectory()
    for (const name of directory.split('/')) folder = await folder.getDirectoryHandle(name)
    return true
  } catch (error) {
    return (error as Error).name !== 'NotFoundError'
  }
}
