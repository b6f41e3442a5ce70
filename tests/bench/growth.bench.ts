import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import type { Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'

/** Pans over the growth curve of a child that was measured each month, on a phone four times slower than this machine. */
export async function measure(): Promise<Figure[]> {
  const { page, open } = await samplesOnPhone()
  await open('charts/BarChart')
  await page.locator('.field').first().waitFor()
  await page.waitForTimeout(2000)
  await slowDown(page)
  return [{ name: 'a frame of the growth curve while it is panned', unit: 'ms', value: await page.evaluate(pan), goal: 17 }]
}

/** Mean milliseconds. */
async function pan() {
  const field = document.querySelector('.field')!
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  const frames = 300
  const start = await nextFrame()
  let end = start
  for (let frame = 0; frame < frames; frame++) {
    field.scrollBy({ left: frame < frames / 2 ? 30 : -30, behavior: 'instant' })
    end = await nextFrame()
  }
  return (end - start) / frames
}
