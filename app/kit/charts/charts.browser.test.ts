/*
 * Drives the sample charts in a browser with mouse, touch and swipe. Places are measured only
 * after the page has come to rest, because a box read while it still scrolls would send the
 * pointer beside its target.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe } from '#tests/support/finger.ts'

test('a touch tells the nearest point of a chart, also where it was scrolled to', async () => {
  const { page, open } = await samplesOnPhone()
  await open('charts/LineChart')
  const chart = page.locator('.chart').first()
  const last = chart.getByRole('img', { name: '¥71.00' })
  await last.scrollIntoViewIfNeeded()
  await atRest(page)
  const { x, y } = (await last.boundingBox())!
  // Slightly beside the dot and well above it, so the chart has to look for the nearest point.
  await page.mouse.move(x - 5, y - 40)
  expect(await chart.getByRole('status').textContent()).toBe('¥71.00')
  // Far below, the pointer has left the chart and the status must go.
  await page.mouse.move(x - 5, y + 300)
  await chart.getByRole('status').waitFor({ state: 'detached' })
})

test('two fingers bring the bars apart around the place where they are', async () => {
  const { page, open } = await samplesOnPhone()
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await open('charts/BarChart')
  const chart = page.locator('.chart').first()
  const bar = chart.getByRole('img', { name: '第10月 74', exact: true })
  await bar.scrollIntoViewIfNeeded()
  await atRest(page)
  // Measured anew at each call, as the bar moves when the drawing grows.
  const box = async () => (await bar.boundingBox())!
  const widthOfAll = () => chart.locator('.drawing').evaluate((drawing) => drawing.clientWidth)
  const [{ x, y, width }, before] = [await box(), await widthOfAll()]
  const middle = x + width / 2
  const session = await page.context().newCDPSession(page)
  // Both fingers lie equally far from the bar's middle, which keeps the centre of the pinch on it.
  // A touch that ends must list no points.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', apart?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: apart ? [{ x: middle - apart, y }, { x: middle + apart, y }] : [] })
  await touch('touchStart', 30)
  // From 30 to 45 on either side is 1.5 times as far; the check below asks for a little less, more
  // than 1.4 times the width.
  for (const apart of [34, 38, 42, 45]) await touch('touchMove', apart)
  await touch('touchEnd')
  await expect.poll(widthOfAll).toBeGreaterThan(before * 1.4)
  // The drawing has grown by far more than this, so the bar stays only if the chart scrolls along.
  expect(Math.abs((await box()).x - x)).toBeLessThan(10)

  await page.touchscreen.tap(middle, y - 20)
  expect(await chart.locator('b').allTextContents()).toEqual(['80', '66', '74'])
})

test('a chart that is drawn beyond its beginning stays on its page', async () => {
  const { page, open } = await samplesOnPhone()
  await open('charts/LineChart')
  await atRest(page)
  const { x, y } = (await page.locator('.drawing').first().boundingBox())!
  await swipe(page, { x: x + 40, y: y + 40 }, 250)
  await atRest(page)
  // Had the swipe led away from the page, no chart would be left.
  expect(await page.locator('.chart').count()).toBeGreaterThan(0)
})
