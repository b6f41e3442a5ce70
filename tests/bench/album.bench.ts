/*
 * Measures how smoothly a big photo library is indexed, and how long its album takes to show a
 * picture compared with that of a small one. Each phone gets a system of its own, a library filled
 * with made-up photos and a slowed processor. Functions given to `page.evaluate` run in the
 * browser, so they can use only their argument and the page's globals, not the constants here.
 */
import { openHome } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { median, type Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'
import { timeFromTap } from './time-to.ts'

const rounds = 15

interface Library {
  add(files: File[]): Promise<object[]>
  put(assets: object[]): Promise<void>
  open(): Promise<void>
}

declare const phone: { photoLibrary: Library }

/** A library of 20,000 photos and one of 20, on phones four times slower than this machine. */
export async function measure(few = 20, many = 20_000): Promise<Figure[]> {
  const full = await openWithPhotos(many)
  // Before the other phone is there: a slowed one keeps a whole core busy.
  const longestFrame = await full.page.evaluate(longestFrameOfIndexing)
  const phones = [await openWithPhotos(few), full]
  const times = phones.map((): number[] => [])
  // The phones take turns, so a machine that grows slower meanwhile affects both medians alike.
  for (let round = 0; round < rounds; round++)
    for (const [index, phone] of phones.entries()) times[index]!.push(await timeToPhotos(phone))
  const [baseline, value] = times.map(median)
  return [
    { name: `longest frame while ${many} photos are indexed`, unit: 'ms', value: longestFrame, goal: 50 },
    { name: `album of ${many} photos, not ${few}`, unit: 'ms', value: value!, baseline, goal: 1.2 },
  ]
}

async function openWithPhotos(count: number): Promise<Phone> {
  const opened = await openHome(await startSystem())
  await opened.page.evaluate(fillLibrary, count)
  // Slowed only now, so that filling the library runs at full speed.
  await slowDown(opened.page)
  return opened
}

/** A photo every two hours, all with the same picture. */
async function fillLibrary(count: number) {
  const canvas = new OffscreenCanvas(1200, 900)
  canvas.getContext('2d')!.fillRect(0, 0, 600, 900)
  const [one] = await phone.photoLibrary.add([new File([await canvas.convertToBlob()], 'a.png', { type: 'image/png' })])
  const now = Math.floor(Date.now() / 1000)
  // One photo is there already, hence count - 1. The others reuse its record under new ids; 20,000
  // of them at 7200 seconds reach back over four and a half years.
  const photos = Array.from({ length: count - 1 }, (_, i) => ({ ...one, id: `${i}`, createDateSecond: now - (i + 1) * 7200 }))
  await phone.photoLibrary.put(photos)
  await phone.photoLibrary.open()
}

/** The album is open and shows how far it is. */
async function longestFrameOfIndexing() {
  // requestAnimationFrame gets the promise's resolve as its callback, so the promise yields the
  // time of the frame.
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  const progress = () => Number(document.querySelector('[role=progressbar]')?.ariaValueNow ?? 0)
  document.querySelector<HTMLElement>('[aria-label=智能相册]')!.click()
  // A missing bar counts as 0 too, so the clock starts only when indexing is under way.
  while (!progress()) await nextFrame()
  let [last, longest] = [await nextFrame(), 0]
  // The bar may vanish before a frame sees it at 99, so progress of 0 ends the loop as well.
  for (let now = last; progress() && progress() < 99; now = await nextFrame()) {
    longest = Math.max(longest, now - last)
    last = now
  }
  while (!document.querySelector('.items img')) await nextFrame()
  return longest
}

/** To the first picture. */
async function timeToPhotos({ page }: Phone) {
  const back = page.locator('.page button[aria-label="返回"]').last()
  // In the first round the big library's phone is still in its album from the indexing, while the
  // other has not opened its own.
  if (await back.count()) await back.click()
  await page.waitForTimeout(1000)
  return timeFromTap(page.locator('[aria-label=智能相册]'), '.items img')
}
