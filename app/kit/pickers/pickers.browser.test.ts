import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { openModule } from '#tests/support/modules.ts'

let page: Page

beforeAll(async () => {
  const { phone, module } = await openModule<typeof import('#app/features/samples/testing/open.ts')>(
    '/app/features/samples/testing/open.ts',
  )
  page = phone.page
  await module.open('pickers/Pickers')
})

const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const wheel = (name: string) => page.getByRole('spinbutton', { name })
const textOf = (name: string) => wheel(name).getAttribute('aria-valuetext')

test('wheels open at the given date, turn, and answer with what stands in their middle', async () => {
  await press('农历日期')
  await expect.poll(() => textOf('日')).toBe('廿九')
  await wheel('月').getByText('冬月').click()
  await expect.poll(() => textOf('月')).toBe('冬月')
  await wheel('日').getByText('卅十').click()
  await expect.poll(() => textOf('日')).toBe('卅十')
  await wheel('月').getByText('腊月').click()
  await expect.poll(() => textOf('日')).toBe('廿九')
  await press('确定')
  await page.getByText('甲辰 龙 2024年腊月廿九日').waitFor()
})

test('a date stays within its month and its limits', async () => {
  await press('日期')
  await wheel('月').getByText('3月').click()
  await expect.poll(() => textOf('日')).toBe('5日')
  await wheel('月').getByText('2月').click()
  await expect.poll(() => textOf('日')).toBe('29日')
  await wheel('年').getByText('2022年').click()
  await expect.poll(() => textOf('月')).toBe('11月')
  await press('确定')
  await page.getByText('2022-11-20').waitFor()
})

test('what was tapped is chosen, though its wheel still glides there', async () => {
  await press('日期')
  await wheel('年').getByText('2022年').evaluate(async (year: HTMLElement) => {
    year.click()
    await new Promise(requestAnimationFrame)
    document.querySelector<HTMLElement>('[aria-label=确定]')!.click()
  })
  await page.getByText('2022-11-20').waitFor()
})

test('a picker that is closed chooses nothing', async () => {
  await press('时间')
  await wheel('时').getByText('09').click()
  await press('关闭')
  await page.getByText('没有选择', { exact: true }).waitFor()
})
