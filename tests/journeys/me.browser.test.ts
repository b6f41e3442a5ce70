/*
 * Walks through 我的 and its settings on a single phone that all tests share, so their order
 * matters. The mother is logged in at first; the third test logs her out and the father in, and
 * the last one pushes its notices to him. Each of the first three tests goes back at its end, so
 * that the next can start from there.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { logIn, logOut, openHome, openMine, openSmsLogin, press } from './entrance.ts'

const [mother, father] = ['13800000001', '13800000002']
let system: System
let phone: Phone

beforeAll(async () => {
  system = await startSystem()
  phone = await openHome(system, { mobile: mother })
})

test('我的 greets its user, and its rows lead to their pages', async () => {
  await press(phone, '我的')
  await phone.page.getByRole('heading', { name: /欢迎加入，.*匿名用户.*开始记录美好时光吧！.*0\s*天/ }).waitFor()
  // Each row of 我的 is paired with words that are to be found on the page behind it.
  const rows = {
    个人设置: '所在城市',
    通用设置: '每日结束时间',
    隐私与安全: '麦克风权限',
    主题与风格: '显示模式',
    数据管理: '清除缓存',
  }
  for (const [row, setting] of Object.entries(rows)) {
    await openMine(phone, row)
    await phone.page.getByText(setting).waitFor()
    await press(phone, '返回')
  }
  await openMine(phone, '联系我们')
  await press(phone, '叶叶邮箱')
  await phone.page.getByRole('status').getByText('叶叶的邮箱还没有设置').waitFor()
  await phone.page.goBack()
})

test('whoever logs out before the server knows of his changes is told, and can stay', async () => {
  const { page } = phone
  await phone.keepApp()
  // The task is written while there is no network, so the server can't know of it when the user
  // tries to log out. That is what brings up the warning; cancelling it leaves her logged in for
  // the next test.
  await phone.goOffline()
  await page.evaluate(`void phone.pages.toNamed('/home/pelloqTask')`)
  await press(phone, '添加任务')
  await page.getByLabel('我想...').fill('预约宝宝体检')
  await page.keyboard.press('Enter')
  await page.getByRole('article').filter({ hasText: '预约宝宝体检' }).waitFor()
  await page.goBack()
  await logOut(phone)
  await page.getByText('您最近的修改或删除还没有送达服务器').waitFor()
  await press(phone, '取消')
  await phone.goOnline()
  await press(phone, '返回')
})

test('what one user has switched is not switched for the next one', async () => {
  const history = () => phone.page.getByRole('switch', { name: '历史记录展示' })
  await openMine(phone, '通用设置')
  await history().click()
  // Leaving the page and opening it again shows that the choice was kept, and not just the look of
  // the switch changed.
  await press(phone, '返回')
  await openMine(phone, '通用设置')
  expect(await history().getAttribute('aria-checked')).toBe('false')
  await press(phone, '返回')

  await logOut(phone)
  await openSmsLogin(phone)
  await logIn(phone, system, father)
  await openMine(phone, '通用设置')
  // The father finds the switch on, though the mother has turned it off on this same phone.
  expect(await history().getAttribute('aria-checked')).toBe('true')
  await press(phone, '返回')
})

test('two notices of a new version come one after the other, and the app gets it without a market', async () => {
  // Both notices are sent before the test looks at the sheet. A count of 1 then means that the
  // second one doesn't lie on top of the first.
  for (const _ of [1, 2]) await system.push(father, 'RespUpgradeTips')
  const sheet = phone.page.getByRole('dialog')
  await sheet.first().waitFor()
  expect(await sheet.count()).toBe(1)
  // Without a page in a store the button only gives a message, and the update inside the app is
  // still there to be pressed.
  await press(phone, '去商店更新')
  await phone.page.getByRole('status').getByText('应用商店的页面还没有设置').waitFor()
  await press(phone, '应用内更新')
  await phone.page.getByRole('status').getByText('安装成功').waitFor()
})
