/*
 * Plays the viewer through in a real browser with touches on an album page that is opened once for
 * both tests. The helpers turn points into touch events and read the slide in view. The second
 * test starts from the album, so the first has to leave the viewer closed.
 */
import type { CDPSession, Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { tapTwice } from '#tests/support/finger.ts'
import { openModule } from '#tests/support/modules.ts'

type Point = [x: number, y: number]

let page: Page
/**
 * Playwright's touchscreen only taps; drags and two fingers go through the DevTools protocol.
 */
let session: CDPSession
let album: Awaited<ReturnType<typeof openModule<typeof import('./testing/open.ts')>>>['module']

beforeAll(async () => {
  const opened = await openModule<typeof import('./testing/open.ts')>('/app/features/viewer/testing/open.ts')
  page = opened.phone.page
  album = opened.module
  session = await page.context().newCDPSession(page)
  await album.openAlbum()
})

/**
 * The place in the array is the finger's id, so the order of points must stay the same during a
 * drag. An end without points lifts all fingers.
 */
const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', points: Point[] = []) =>
  session.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y], id) => ({ x, y, id })) })

/** Moves each finger from its first to its second point. */
async function drag(...ways: [from: Point, to: Point][]) {
  await touch('touchStart', ways.map(([from]) => from))
  // Ten even steps, the last of which lands exactly on the second point.
  for (let step = 1; step <= 10; step++) {
    const along = (from: number, to: number) => from + ((to - from) * step) / 10
    await touch('touchMove', ways.map(([from, to]) => [along(from[0], to[0]), along(from[1], to[1])]))
  }
  await touch('touchEnd')
}

/**
 * By default the finger goes from x 345 to 45, on to the next slide; a way of 1 goes from 45 to
 * 345, back to the one before.
 */
const swipe = (way = -1) => drag([[195 - way * 150, 420], [195 + way * 150, 420]])
const slide = () => page.locator('.slide:not([inert])')
const open = (position: number) => page.getByRole('button', { name: `打开 ${position}` }).click()
const isOpen = () => page.getByRole('dialog').count()
const isPlaying = () => slide().locator('video').evaluate((video: HTMLVideoElement) => !video.paused)

/** The width of what is seen of the photo, when it has come to rest. */
async function width() {
  await atRest(page)
  return Math.round((await slide().locator('.picture').boundingBox())!.width)
}

test('a photo is zoomed into, swiped on to a film, pulled away, and the page is where it was', async () => {
  const list = page.locator('.album')
  await expect.poll(() => list.locator('img').count()).toBe(7)
  await expect.poll(() => list.getByRole('progressbar').count()).toBe(0)
  await list.evaluate((element) => element.scrollTo(0, 100))
  // Taken when all pictures have loaded, since elements that come later would spoil the comparison
  // at the end.
  const before = await album.count()
  // The second click may ask for a viewer again; openViewer then answers with the one just opened,
  // so a single pull is enough to leave none.
  await page.getByRole('button', { name: '打开 2' }).dblclick()
  await slide().getByAltText('照片').waitFor()
  expect(await width()).toBe(390)

  // The fingers go from 30 to 130 pixels apart: 390 times 130 / 30 is 1690, hence the bound of
  // 1500.
  await drag([[180, 420], [130, 420]], [[210, 420], [260, 420]])
  expect(await width()).toBeGreaterThan(1500)
  // One finger on an enlarged photo moves within it; the width shows that it stays enlarged.
  await drag([[200, 420], [150, 420]])
  expect(await width()).toBeGreaterThan(1500)
  await tapTwice(page, { x: 200, y: 420 })
  expect(await width()).toBe(390)

  await swipe()
  await expect.poll(isPlaying).toBe(true)
  await slide().locator('video').waitFor()
  await page.touchscreen.tap(200, 300)
  await page.getByRole('button', { name: '暂停' }).click()
  expect(await isPlaying()).toBe(false)
  // Two seconds into a film of four; the place must outlast a turn to the next slide and back.
  await page.getByLabel('播放进度').fill('2000')
  await swipe()
  await swipe(1)
  expect(await slide().locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(1.5)

  // Both pulls go 280 pixels down. The one that begins in the middle of the film leaves the viewer
  // open, the one from near the top closes it.
  await drag([[200, 420], [200, 700]])
  expect(await isOpen()).toBe(1)
  await drag([[200, 120], [200, 400]])
  await expect.poll(isOpen).toBe(0)
  expect(await list.evaluate((element) => element.scrollTop)).toBe(100)
  await expect.poll(album.count).toEqual(before)
})

test('a film plays without a still and pauses with the app, a lost photo comes with the network, a live one shows itself after its motion', async () => {
  // Position 7 is the film without a still; the swipes back then lead to the lost photo at 6 and
  // the live one at 5.
  await open(7)
  await expect.poll(isPlaying).toBe(true)
  await page.evaluate(`phone.lifecycle.set('paused')`)
  await expect.poll(isPlaying).toBe(false)
  await page.evaluate(`phone.lifecycle.set('resumed')`)
  await swipe(1)
  await slide().getByAltText('图片无法显示').waitFor()
  // Must be in place before the connection is reported, so that the new request finds a picture.
  await page.route('**/*lost.jpg', (route) => route.fulfill({ path: 'public/assets/images/logo.svg' }))
  await album.reconnect()
  await slide().getByAltText('照片').waitFor()
  await swipe(1)
  await expect.poll(isPlaying).toBe(true)
  // Nobody touches it here: the motion ends by itself, and then the still is fully opaque again.
  await expect.poll(isPlaying).toBe(false)
  await expect.poll(() => slide().locator('.still').evaluate((still) => getComputedStyle(still).opacity)).toBe('1')
  // One tap closes the viewer from a live photo, whereas on the film above it was followed by the
  // pause button.
  await page.touchscreen.tap(200, 420)
  await expect.poll(isOpen).toBe(0)
})
