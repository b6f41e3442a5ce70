import type { Page } from 'playwright-core'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import type { Figure } from './figure.ts'

const seconds = 10

/** The night sky of the home page. */
export async function measure(): Promise<Figure[]> {
  const { page, open } = await samplesOnPhone()
  await open('effects/Starfield')
  await page.locator('.sky canvas').waitFor()
  await page.waitForTimeout(1000)
  const before = await processorTime(page)
  const frames = await page.evaluate(countFrames, seconds)
  const busy = (await processorTime(page)) - before
  return [
    { name: 'time between two frames of the night sky', unit: 'ms', value: (seconds * 1000) / frames, goal: 17 },
    { name: 'share of a processor that the night sky takes', unit: '%', value: (100 * busy) / seconds, goal: 25 },
  ]
}

/** Seconds that the browser has worked, but for what a phone's graphics card does and here a process in its place. */
async function processorTime(page: Page) {
  const session = await page.context().browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()
  return processInfo.reduce((sum, { type, cpuTime }) => sum + (type === 'GPU' ? 0 : cpuTime), 0)
}

/** Those in which a star has been drawn. */
async function countFrames(seconds: number) {
  const { drawImage } = CanvasRenderingContext2D.prototype
  let [isDrawn, frames] = [false, 0]
  CanvasRenderingContext2D.prototype.drawImage = function (...given: unknown[]) {
    isDrawn = true
    Reflect.apply(drawImage, this, given)
  }
  const end = performance.now() + seconds * 1000
  while (performance.now() < end) {
    await new Promise(requestAnimationFrame)
    frames += Number(isDrawn)
    isDrawn = false
  }
  return frames
}
