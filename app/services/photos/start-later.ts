/*
 * Runs the same photo check right away, handing its result to the caller, and again after a login,
 * a change in the photo library or the app's return to the foreground.
 */
import { eventBus } from '#app/base/events.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { checkAndSyncPhotos } from './index-library.ts'

/** The album knows new photos before it is opened. */
export function start() {
  eventBus.on(EventLogin, checkAndSyncPhotos)
  lifecycle.onChange((state) => state === 'resumed' && checkAndSyncPhotos())
  photoLibrary.onChange(checkAndSyncPhotos)
  return checkAndSyncPhotos()
}
