import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { add, monthStart, type Day } from '#app/base/time.ts'
import { openModule } from '#tests/support/modules.ts'

let page: Page

beforeAll(async () => {
  const { phone, module } = await openModule<typeof import('#app/features/samples/testing/open.ts')>(
    '/app/features/samples/testing/open.ts',
  )
  page = phone.page
  await module.open('pickers/AdvancedCalendar')
})

const calendar = () => page.locator('section:has(> .calendar)').first()
const height = () => calendar().locator('.body').evaluate(({ clientHeight }) => clientHeight)

async function drag(dx: number, dy: number) {
  const { x, y } = (await calendar().locator('.body').boundingBox())!
  await page.mouse.move(x + 195 - dx / 2, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + 195 + dx / 2, y + 20 + dy, { steps: 10 })
  await page.mouse.up()
}

test('a drag opens the month when it has passed the middle; its pages turn, and a tap picks a day', async () => {
  await drag(0, 112)
  await expect.poll(height).toBe(45)
  await drag(0, 113)
  await expect.poll(height).toBe(270)

  const today = await page.evaluate(() => new Date().toLocaleDateString('sv') as Day)
  const month = add(monthStart(today), { months: 1 })
  const press = (day: number) =>
    calendar().getByRole('button', { name: `${Number(month.slice(5, 7))}月${day}日`, exact: true }).click()
  await drag(-220, 0)
  await press(15)
  await calendar().getByText(month.replace(/01$/, '15')).waitFor()

  await drag(0, -150)
  await expect.poll(height).toBe(45)
  await drag(220, 0)
  await press(8)
  await calendar().getByText(month.replace(/01$/, '08')).waitFor()
})
