/*
 * Prepares the app in the browser for the viewer's tests: it makes pictures and films, stores them
 * as files of one user and opens a page that shows them by address. The other exports let a test
 * compare what is alive before and after, and report a restored connection.
 */
import { shallowReactive } from 'vue'
import { eventBus } from '#app/base/events.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { localPathOf } from '#app/data/file/file-reference.ts'
import { liveControllers } from '#app/kit/controller.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { openApp } from '#app/kit/testing/open-app.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { files } from '#app/platform/files.ts'
import { filmStill } from '#app/platform/photos/film-still.ts'
import { setObserve } from '#app/store/row.ts'
import AlbumPage from './AlbumPage.vue'
import { makeFilm, makePicture } from './media.ts'

const userId = 5
/**
 * The user's id and the number in the name match what keep stores.
 */
const address = (name: string) => `${location.origin}/upload/photo/MjAyNC0wNQ==/${userId}-${name}`

async function keep(uniqueNumber: number, fileExt: string, file: Blob) {
  await files.write(localPathOf({ userId, uniqueNumber, fileExt }), file)
}

/** A page of photos on this phone: across, upright, very tall, a film, a live photo, one that is lost, a film without a still. */
export async function openAlbum() {
  await temporalReady
  setObserve(shallowReactive)
  setLoginUserId(userId)
  await files.open()
  const film = await makeFilm(4000)
  await keep(1, 'jpg', await makePicture(1200, 800))
  await keep(2, 'jpg', await makePicture(800, 1200))
  await keep(3, 'jpg', await makePicture(300, 3000))
  await keep(4, 'webm', film)
  // The film's still is kept as number 5, which the third address names in its query.
  await keep(5, 'png', (await filmStill(film)).still)
  // A live photo consists of still 6 and film 7, joined by the sixth file's address.
  await keep(6, 'jpg', (await filmStill(film)).still)
  await keep(7, 'mov', film)
  // The order sets the positions that tests open: 3 is the film with its still, 6 the lost photo,
  // for which nothing was kept, and 7 the same film without a still.
  const names = ['1.jpg', '2.jpg', '4.webm?a=1&video=5', '3.jpg', '6.jpg?live_photo_video=7', 'lost.jpg', '4.webm']
  openApp()
  push(AlbumPage, { props: { photos: names.map(address) } })
}

/**
 * Live controllers and elements of the app; equal counts before and after a viewer show that it
 * left nothing behind.
 */
export const count = () => [liveControllers().length, document.querySelectorAll('#app *').length]

export const reconnect = () => eventBus.fire(new WebSocketStatusChange(QNWebSocketStatus.connected))
