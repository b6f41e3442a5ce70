/*
 * Enters amounts for a day of last week in a shared calendar, and checks on the phones of both
 * parents that history, month and total agree. The phones are set up once and stay on that day's
 * history between the tests, so helpers that leave it come back to it. The second test needs the
 * entries that the first one leaves behind, among them the 180 that replaced 150.
 */
import type { Locator } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { putFinger, swipe } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, shareCalendar } from './entrance.ts'

const mother = '13800000001'
const father = '13800000002'

let phone: Phone
let relative: Phone

beforeAll(async () => {
  const system = await startSystem()
  await shareCalendar(system, mother, father)
  phone = await openHome(system, { mobile: mother })
  relative = await openHome(system, { mobile: father })
  for (const each of [phone, relative]) await openPastDay(each)
})

/** The history of a day of last week, in the calendar that both have. */
async function openPastDay({ page }: Phone) {
  // Passed as a string because phone is here a global of the page, not the variable of the test.
  // The void keeps evaluate from waiting for whatever toNamed returns.
  await page.evaluate(`{
    const roles = phone.pages.getUserRoles()
    const current = roles.find(({ isShared }) => isShared) ?? roles[0]
    void phone.pages.toNamed('/home/menstruation/calendar-record', { arguments: { current } })
  }`)
  // The page stands still then.
  await page.getByRole('button', { name: '添加记录' }).hover()
  // The first button named after a date gives the height of the row of days. The finger starts 10
  // pixels below its upper edge and goes 250 to the right, towards earlier days.
  const { y } = (await page.getByRole('button', { name: /^\d+月\d+日/ }).first().boundingBox())!
  await swipe(page, { x: 100, y: y + 10 }, 250)
  const day = await page.evaluate(() => {
    // Reckoned in the page, so the day follows the clock and time zone of the browser. Months
    // count from 0 there, hence the 1 that is added.
    const date = new Date(Date.now() - 7 * 86400_000)
    return `${date.getMonth() + 1}月${date.getDate()}日`
  })
  // Without the ^, 1月2日 would be found in 11月2日 as well.
  await page.getByRole('button', { name: new RegExp(`^${day}`) }).click()
  await page.getByText('没有添加任何记录').waitFor()
}

const card = ({ page }: Phone, name: string) => page.getByRole('article').filter({ hasText: name })
const entry = (phone: Phone, text: string) => card(phone, '喝水').getByText(text, { exact: true })

/** The finger leaves the form that has opened under it, which isn't touched by that. */
async function holdWithFinger({ page }: Phone, what: Locator) {
  await atRest(page)
  const { x, y, height } = (await what.boundingBox())!
  // Notes whatever is clicked from now on. The list must still be empty after the finger has
  // lifted, or lifting it would have pressed something in the form that opened under it.
  await page.evaluate("globalThis.clicks = []; addEventListener('click', ({ target }) => clicks.push(target.outerHTML))")
  const finger = await putFinger(page, { x, y: y + height / 2 })
  await page.getByRole('dialog').waitFor()
  await finger.lift()
  expect(await page.evaluate('clicks')).toEqual([])
}

async function writeAmount({ page }: Phone, amount: string) {
  // The last dialog is the one opened latest. Waiting until it is gone keeps the next call from
  // filling in a sheet that is just closing.
  const sheet = page.getByRole('dialog').last()
  await sheet.getByRole('textbox').first().fill(amount)
  await sheet.getByRole('button', { name: '完成' }).click()
  await sheet.waitFor({ state: 'detached' })
}

/**
 * Counts entries, not millilitres: 200, 150 and 300 give 3. It goes back to the daily records at
 * the end, where the callers look for their entries next.
 */
async function seeTotal(phone: Phone, count: number) {
  await press(phone, '总计')
  await phone.page.getByRole('button', { name: `喝水 ${count}` }).waitFor()
  await press(phone, '每天的记录')
}

test('what is entered for a past day is in its history, in the month and once in the total, on both phones', async () => {
  await press(phone, '添加记录')
  await phone.page.getByText('记录在').waitFor()
  for (const amount of ['200', '150', '300']) {
    await phone.page.getByText('喝水').last().click()
    await writeAmount(phone, amount)
  }
  await press(phone, '返回')
  for (const each of [phone, relative]) {
    for (const amount of ['200毫升', '150毫升', '300毫升']) await entry(each, amount).waitFor()
    await seeTotal(each, 3)
  }

  // The other parent corrects an entry that he didn't write. The total has to stay at 3, since a
  // change that came in as a further entry would make it 4.
  await holdWithFinger(relative, entry(relative, '150毫升'))
  await writeAmount(relative, '180')
  for (const each of [phone, relative]) {
    await entry(each, '180毫升').waitFor()
    await seeTotal(each, 3)
  }

  await card(phone, '喝水').click({ position: { x: 20, y: 20 } })
  await phone.page.getByText('3次，1天').waitFor()
  await press(phone, '返回')
  await phone.page.getByText('喝水统计').waitFor({ state: 'detached' })
})

/** To the left, by so much of the card. */
async function draw(card: Locator, share: number) {
  await card.hover()
  const { x, y, width } = (await card.boundingBox())!
  // Starts 10 pixels inside the right edge and ends at the share of the width that is left over.
  // On a card 350 wide, a share of 0.5 goes from 340 by -165 to 175, the middle.
  await swipe(card.page(), { x: x + width - 10, y: y + 20 }, 10 - width * share)
}

test('what one deletes is gone for both, but no long swipe takes several entries at once', async () => {
  // A swipe over nearly the whole card asks before it deletes the three entries, and cancelling
  // keeps them. The shorter one by half only uncovers the button, which is pressed afterwards.
  await draw(card(phone, '喝水'), 0.9)
  await phone.page.getByText('这一天的3条都会删除').waitFor()
  await press(phone, '取消')
  await entry(phone, '180毫升').waitFor()
  await atRest(phone.page)
  await draw(card(phone, '喝水'), 0.5)
  // A press would scroll towards the button while it moves, and turn to the totals.
  await atRest(phone.page)
  await press(phone, '删除')
  await press(phone, '确定')
  for (const each of [phone, relative]) {
    await card(each, '喝水').waitFor({ state: 'detached' })
    await seeTotal(each, 0)
  }
  // count doesn't wait by itself, so it is polled until the hint for an empty calendar is there
  // exactly once.
  await expect.poll(() => relative.page.getByText('您还未在').count()).toBe(1)
})
