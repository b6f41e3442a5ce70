import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'

test('a touch tells the nearest point of a chart, also where it was scrolled to', async () => {
  const { page, open } = await samplesOnPhone()
  await open('charts/LineChart')
  const chart = page.locator('.chart').first()
  const last = chart.getByRole('img', { name: '¥71.00' })
  await last.scrollIntoViewIfNeeded()
  await atRest(page)
  const { x, y } = (await last.boundingBox())!
  await page.mouse.move(x - 5, y - 40)
  expect(await chart.getByRole('status').textContent()).toBe('¥71.00')
  await page.mouse.move(x - 5, y + 300)
  await chart.getByRole('status').waitFor({ state: 'detached' })
})
