/*
 * Two logged-in phones hold the same shared task open and change it against each other, to check
 * how clashing edits are settled. Both phones are opened once before the tests and kept in shared
 * variables, so the second test goes on from the open dialogs and the task that the first one left
 * behind, and cannot run alone. An edit goes in through one phone's page, and its effect is
 * awaited on the other's.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, shareCalendar } from './entrance.ts'

const mother = '13800000001'
const father = '13800000002'

let phone: Phone
let relative: Phone

/** The phone's clock is ten minutes behind from its next start. */
async function slowClock({ page }: Phone) {
  // An init script runs only in documents loaded from now on, before their own scripts, hence the
  // reload below.
  await page.addInitScript(() => {
    const { now } = Date
    // The real function is kept first, since the replacement would otherwise call itself without
    // end.
    Date.now = () => now() - 600_000
    const { timeOrigin } = performance
    // The built-in `timeOrigin` has no setter, so an own property has to cover it. It moves by the
    // same 600,000 ms as `Date.now`, so times counted from either stay in step.
    Object.defineProperty(performance, 'timeOrigin', { value: timeOrigin - 600_000 })
  })
  await page.reload()
  await page.getByRole('button', { name: '我的' }).waitFor()
}

beforeAll(async () => {
  const system = await startSystem()
  await shareCalendar(system, mother, father)
  phone = await openHome(system, { mobile: mother })
  relative = await openHome(system, { mobile: father })
  await phone.page.context().grantPermissions(['notifications'])
  await slowClock(relative)
  // Inside the string `phone` is a global of the page, not the variable of this file. `void` drops
  // the result, so `evaluate` does not wait for what the call returns.
  await phone.page.evaluate(`void phone.pages.toNamed('/home/pelloqTask')`)
  await relative.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ isShared }) => isShared)
    void phone.pages.toNamed('/home/pelloqTask', { arguments: { current } })
  }`)
})

const task = ({ page }: Phone, title: string | RegExp) => page.getByRole('article').filter({ hasText: title })
const title = ({ page }: Phone) => page.getByRole('dialog').getByLabel('重命名').first()
const question = ({ page }: Phone) => page.getByText('同步内容发生冲突')

async function choose({ page }: Phone, setting: string, option: string) {
  await page.getByRole('button', { name: setting, exact: true }).click()
  await page.getByRole('menuitem', { name: option, exact: true }).click()
}

test('one writes the title while the other changes the settings: she is asked once, and both changes stand', async () => {
  await press(phone, '添加任务')
  await phone.page.getByLabel('我想...').fill('预约宝宝体检')
  await phone.page.keyboard.press('Enter')
  await task(phone, '预约宝宝体检').click()
  await task(relative, '预约宝宝体检').click()

  // Her title is still being written, without Enter, when his first setting arrives; that is what
  // raises the question.
  await title(phone).fill('预约宝宝体检，带上绿本')
  await choose(relative, '设置截止日期', '无截止日期')
  await question(phone).waitFor()
  // The second setting comes while the question is still open. It has to show on her page before
  // she answers, so that her one answer covers both changes.
  await choose(relative, '重复', '每周')
  await phone.page.getByText('每周').first().waitFor()
  // Cancelling here keeps what she wrote: her title is the one expected on both phones below.
  await press(phone, '取消')
  await question(relative).waitFor()
  await press(relative, '更新')

  for (const each of [phone, relative]) {
    await expect.poll(() => title(each).inputValue()).toBe('预约宝宝体检，带上绿本')
    for (const name of ['无截止日期', '每周']) await each.page.getByRole('button', { name, exact: true }).waitFor()
    await expect.poll(() => question(each).count()).toBe(0)
  }
})

test('a step that is being written when the page is drawn down is kept; a task deleted while its title is written is gone', async () => {
  await phone.page.getByLabel('添加步骤').fill('查一下门诊时间')
  // A click near the top edge, above the dialog, puts it away while the step has been typed but
  // not entered.
  await phone.page.mouse.click(195, 20)
  await task(phone, '预约宝宝体检').click()
  await phone.page.getByRole('checkbox', { name: '完成 查一下门诊时间' }).waitFor()

  await question(relative).waitFor()
  await press(relative, '更新')
  await title(phone).fill('写了一半')
  await phone.page.getByRole('button', { name: '更多' }).first().click()
  await phone.page.getByRole('menuitem', { name: '删除' }).click()
  for (const each of [phone, relative]) {
    await title(each).waitFor({ state: 'detached' })
    // The pattern takes in both the old title and the half-written one, so the task may not come
    // back under either name.
    await expect.poll(() => task(each, /预约|写了/).count()).toBe(0)
  }
})
