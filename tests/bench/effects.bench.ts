import type { CDPSession, Page } from 'playwright-core'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import type { Figure } from './figure.ts'

const seconds = 10

/** The night sky of the home page. */
export async function measure(): Promise<Figure[]> {
  const { page, open } = await samplesOnPhone()
  await open('effects/Starfield')
  await page.locator('.sky canvas').waitFor()
  await page.waitForTimeout(1000)
  const stars = page.workers().find((worker) => worker.url().includes('star-worker'))!
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const [before, pageBefore] = [await processorTime(page), await pageTime(session)]
  const frames = await stars.evaluate(countFrames, seconds)
  const [busy, pageBusy] = [(await processorTime(page)) - before, (await pageTime(session)) - pageBefore]
  return [
    { name: 'time between two frames of the night sky', unit: 'ms', value: (seconds * 1000) / frames, goal: 17 },
    { name: 'share of a processor that the night sky takes', unit: '%', value: (100 * busy) / seconds, goal: 25 },
    { name: "share of the page's own thread", unit: '%', value: (100 * pageBusy) / seconds, goal: 3 },
  ]
}

/** Seconds that the browser has worked, but for what a phone's graphics card does and here a process in its place. */
async function processorTime(page: Page) {
  const session = await page.context().browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()
  return processInfo.reduce((sum, { type, cpuTime }) => sum + (type === 'GPU' ? 0 : cpuTime), 0)
}

/** Seconds in which nobody's finger would have been answered. */
async function pageTime(session: CDPSession) {
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration')!.value
}

/** Those in which a star has been drawn. */
async function countFrames(seconds: number) {
  const { drawImage } = OffscreenCanvasRenderingContext2D.prototype
  let [isDrawn, frames] = [false, 0]
  OffscreenCanvasRenderingContext2D.prototype.drawImage = function (...given: unknown[]) {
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
