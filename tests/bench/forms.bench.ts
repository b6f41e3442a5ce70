import { openHome } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { median, type Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'
import { timeFromTap } from './time-to.ts'

const forms = {
  换尿布: 'a form with choices',
  奶瓶: 'a form with a ruler',
  宝宝睡眠: 'the sleep timer',
  成长: 'a form with tabs',
}
const names = Object.keys(forms) as (keyof typeof forms)[]

/** Forms that are opened for the first time since the app started, on a phone four times slower than this machine. */
export async function measure(): Promise<Figure[]> {
  const phone = await openHome(await startSystem())
  await phone.keepApp()
  const page: number[] = []
  const times = names.map((): number[] => [])
  for (const start of names.keys()) {
    await phone.open()
    page.push(await openPage(phone))
    // Each form is once the very first.
    for (const turn of names.keys()) {
      const index = (start + turn) % names.length
      times[index]!.push(await openForm(phone, names[index]!))
    }
  }
  const figureOf = (name: string, times: number[], goal = 100) => ({ name: `opening ${name}`, unit: 'ms', value: median(times), goal })
  // It shows more than any single form. A fifth of it is compiling, which phones do once: the test browser keeps no compiled code.
  return [figureOf('the page of all forms', page, 130), ...names.map((name, index) => figureOf(forms[name], times[index]!))]
}

/** With the choices of its first tab; then the baby's tab is turned to. */
async function openPage({ page }: Phone) {
  await page.getByRole('button', { name: '我的' }).waitFor()
  await page.evaluate(`void phone.pages.toNamed('/home/menstruation/calendar-record')`)
  const button = page.getByRole('button', { name: '添加记录' })
  await button.waitFor()
  await page.waitForTimeout(1000)
  await slowDown(page)
  const time = await timeFromTap(button, '.tab .rows [aria-pressed]')
  await page.getByRole('tab', { name: '宝宝' }).click()
  await page.locator('.sheet:not([inert]) .tab').getByText(names[0]!).waitFor()
  await page.waitForTimeout(500)
  return time
}

async function openForm({ page }: Phone, name: string) {
  const row = page.locator('.sheet:not([inert]) .tab button.tile', { hasText: name })
  const time = await timeFromTap(row, '[role=dialog] .rows')
  await page.waitForTimeout(500)
  await page.locator('.mask').dispatchEvent('click')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  return time
}
