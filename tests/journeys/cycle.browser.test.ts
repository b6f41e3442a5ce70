/*
 * Puts husband and wife on two phones before the same shared cycle page and checks that each sees
 * what the other does. The phones are opened once and keep their state, so the tests depend on
 * their order: the first ends with no period begun, which is what the second needs to begin one.
 * Most checks poll, because a change reaches the other phone only after a while.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, shareCalendar } from './entrance.ts'

const wife = '13800000001'
const husband = '13800000002'

let phones: Phone[]

/** No other page leads there yet. */
const openCycle = ({ page }: Phone) =>
  page.evaluate(`{
    const roles = phone.pages.getUserRoles()
    const current = roles.find(({ isShared }) => isShared) ?? roles[0]
    void phone.pages.toNamed('/home/menstruation/menstruation-add', { arguments: { current } })
  }`)

/** What can be said of today. */
const markings = ({ page }: Phone) => page.getByRole('group', { name: '记录经期' }).getByRole('button').allTextContents()

const daysLike = ({ page }: Phone, phase: string) => page.locator(`.months [aria-description="${phase}"]`).count()

/**
 * Works only while no period is running, as the first button is offered only then.
 */
async function beginToday(phone: Phone) {
  await press(phone, '设置生理周期')
  await press(phone, '确定')
}

/**
 * The whole list of buttons has to match in its order, so one button too many fails as well.
 */
async function onBoth(titles: string[]) {
  for (const phone of phones) await expect.poll(() => markings(phone)).toEqual(titles)
}

beforeAll(async () => {
  const system = await startSystem()
  // The place in the calendar has to exist before the husband logs in on his phone below.
  await shareCalendar(system, wife, husband)
  phones = [await openHome(system, { mobile: wife }), await openHome(system, { mobile: husband })]
  for (const phone of phones) await openCycle(phone)
})

test('a period that both began without network is one; who ends or cancels it does so for both', async () => {
  const [phone, other] = phones as [Phone, Phone]
  // Both begin before either is online again, so neither phone can know of the other's period.
  for (const each of phones) {
    await each.keepApp()
    await each.goOffline()
    await beginToday(each)
  }
  for (const each of phones) await each.goOnline()
  await onBoth(['取消开始月经', '月经结束'])
  // One ends the period and the other takes back its beginning. Had two periods been left, these
  // steps would not bring both phones back to the first button alone.
  await press(other, '月经结束')
  await onBoth(['取消开始月经', '取消结束月经'])
  await press(phone, '取消开始月经')
  await onBoth(['设置生理周期'])
})

test('the next period is expected by the days that were set, on both phones', async () => {
  const [phone, other] = phones as [Phone, Phone]
  await beginToday(phone)
  await onBoth(['取消开始月经', '月经结束'])
  // Counted on the phone that changes nothing, so that a rise can only come from what was set on
  // the other.
  const before = await daysLike(other, '预测经期')
  await press(phone, '调整生理周期')
  await phone.page.getByRole('button', { name: /^经期天数/ }).click()
  await phone.page.getByRole('spinbutton').getByText('7天').click()
  await press(phone, '确定')
  await expect.poll(() => daysLike(other, '预测经期')).toBeGreaterThan(before)
})

test('whatever was recorded beside the period is in its month', async () => {
  const [{ page }] = phones as [Phone]
  await openCycle(phones[0]!)
  await press(phones[0]!, '添加记录')
  for (const name of ['正常', '腰酸']) await page.getByRole('button', { name, exact: true }).click()
  await press(phones[0]!, '完成')
  await press(phones[0]!, '添加记录')
  await press(phones[0]!, '统计')
  // Two things were recorded, both today: 2 times on 1 day.
  await page.getByText('2次，1天').waitFor()
})
