import { painted } from '../frames.ts'

/** No phone draws a picture with more pixels on one side. */
const longestSide = 16_000

/** Draws the element as it is, once all pictures in it are there. */
export async function pictureOf(element: HTMLElement) {
  const [{ domToBlob }] = await Promise.all([
    import('modern-screenshot'),
    ...Array.from(element.querySelectorAll('img'), (image) => image.decode().catch(() => {})),
  ])
  await painted()
  const scale = Math.min(devicePixelRatio, longestSide / element.offsetHeight)
  const picture = await domToBlob(element, { scale })
  return new File([picture], 'screenshot.png', { type: picture.type })
}
