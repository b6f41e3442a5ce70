/*
 * Finds the longest frame while letters are typed into a document full of pictures. Photos are
 * drawn in the page, written into the editor between sentences, and awaited before the processor
 * is slowed. A loop in the browser then watches the frames while the typing is driven from here.
 */
import type { Page } from 'playwright-core'
import { openModule } from '#tests/support/modules.ts'
import type { Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'

/** Milliseconds from letter to letter: no thumb is faster. */
const pace = 60

/** On a phone four times slower than this machine; the words stand in the middle, so that half of the page moves. */
export async function measure(pictures = 50, letters = 100): Promise<Figure[]> {
  const { phone, module } = await openModule<typeof import('#app/kit/document/testing/open-document.ts')>('/app/kit/document/testing/open-document.ts')
  const { page } = phone
  // These are object URLs, valid only in the page that made them.
  const photos = await page.evaluate(takePhotos, pictures)
  const entry = photos.flatMap((image) => [{ insert: { image } }, { insert: '\n线一紧他就笑，笑得帽子都掉了。\n' }])
  const middle = 17 * (pictures >> 1)
  await module.write(entry, { start: middle, end: middle })
  await page.waitForFunction((count) => document.querySelectorAll('.picture img').length === count, pictures)
  await page.waitForTimeout(1000)
  await slowDown(page)
  // With 100 letters, the pauses alone make this last six seconds.
  const value = await longestFrame(page, async () => {
    for (let letter = 0; letter < letters; letter++) {
      await page.keyboard.insertText('好')
      await page.waitForTimeout(pace)
    }
  })
  return [{ name: `longest frame while one types in an entry with ${pictures} pictures`, unit: 'ms', value, goal: 50 }]
}

async function longestFrame(page: Page, type: () => Promise<void>) {
  // A handle keeps pointing at the live object in the page; plain `evaluate` would return a copy
  // from before the typing.
  const watching = page.evaluateHandle(() => {
    const frames = { last: performance.now(), longest: 0 }
    // It asks for the next frame each time and so runs on after the measurement, until the page
    // goes.
    requestAnimationFrame(function follow(now) {
      frames.longest = Math.max(frames.longest, now - frames.last)
      frames.last = now
      requestAnimationFrame(follow)
    })
    return frames
  })
  const frames = await watching
  await type()
  return frames.evaluate(({ longest }) => longest)
}

async function takePhotos(count: number) {
  const canvas = new OffscreenCanvas(1600, 1200)
  const pen = canvas.getContext('2d')!
  const photos: string[] = []
  for (let photo = 0; photo < count; photo++) {
    // Seven degrees of hue apart, 50 photos end at 343, so no two share a colour.
    pen.fillStyle = `hsl(${photo * 7} 80% 60%)`
    // The canvas isn't cleared: photo 3 starts at 30 and leaves strips of the earlier colours to
    // its left.
    pen.fillRect(photo * 10, 0, 1600, 1200)
    photos.push(URL.createObjectURL(await canvas.convertToBlob({ type: 'image/jpeg' })))
  }
  return photos
}
