/*
 * Checks two fields of the record forms, the sleep timer and the ruler for temperatures, on one
 * phone that both tests share. openForm leads to a form by its route and needs the home page to be
 * there first. The first test sets the page's clock by hand instead of waiting a night.
 */
import { beforeAll, expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

let phone: Phone

beforeAll(async () => {
  phone = await openHome(await startSystem(), { alone: true })
})

async function openForm(name: string) {
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.evaluate(`void phone.pages.toNamed('/home/menstruation/menstruation-form')`)
  await phone.page.getByRole('tab', { name: '宝宝' }).click()
  await atRest(phone.page)
  // The tab beside it may offer the same form.
  await phone.page.getByRole('button', { name }).last().click()
  await atRest(phone.page)
}

test('a sleep that began in the evening is ended in the morning, though the app was killed', async () => {
  await phone.page.clock.setFixedTime('2027-05-04T22:10:00+08:00')
  await openForm('宝宝睡眠')
  await press(phone, '开始计时')
  await phone.page.goBack()
  await phone.page.getByText('正在计时').waitFor()
  // The timer's beginning has to outlast the app, as nothing in the page's memory is left after
  // this.
  await phone.kill()
  await phone.open()
  await phone.page.clock.setFixedTime('2027-05-05T06:40:00+08:00')
  await openForm('宝宝睡眠')
  await press(phone, '停止计时')
  // From 22:10 to midnight are 1:50, and to 06:40 another 6:40, together 08:30:00.
  await phone.page.getByText('08:30:00', { exact: true }).waitFor()
  await press(phone, '完成')
})

test('the ruler follows what is typed and leaves it as it is; a finger writes', async () => {
  await phone.open()
  await openForm('体温')
  const ruler = phone.page.getByRole('slider')
  const temperature = phone.page.getByRole('textbox', { name: '体温' })
  const place = () => ruler.evaluate(({ scrollLeft }) => scrollLeft)
  await temperature.fill('37.25')
  // The numbers fit 10 pixels for each 0.1 degree: 37.25 lies between two marks, and the ruler
  // stands at 220, the mark of 37.2, while the field keeps what was typed.
  await expect.poll(place).toBe(220)
  expect(await temperature.inputValue()).toBe('37.25')
  await atRest(phone.page)
  const { x, y, width } = (await ruler.boundingBox())!
  // A tap 80 pixels right of the middle moves the ruler from 220 to 300, eight marks on from 37.2,
  // which is 38.0.
  await phone.page.touchscreen.tap(x + width / 2 + 80, y + 60)
  await expect.poll(() => temperature.inputValue()).toBe('38.0')
})
