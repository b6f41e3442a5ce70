import { beforeAll, expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

let system: System

beforeAll(async () => {
  system = await startSystem()
})

const openGuide = (phone: Phone) => phone.page.evaluate(`void phone.pages.toNamed('/guide')`)

const openChild = (phone: Phone) =>
  phone.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ calendar }) => calendar.style === 'childrenCalendar')
    void phone.pages.toNamed('/home/menstruation/menstruation-apps', { arguments: { current } })
  }`)

const row = (phone: Phone, title: string) => phone.page.getByRole('button', { name: title })

const choose = async (phone: Phone, title: string, action: string) => {
  await row(phone, title).click()
  await press(phone, action)
}

async function fillIn(phone: Phone, name: string) {
  await row(phone, '小名：').click()
  await phone.page.getByRole('textbox', { name: '宝宝小名' }).fill(name)
  await press(phone, '确定')
  await choose(phone, '生日：', '确定')
  await choose(phone, '性别：', '女孩')
}

/** As a mother finds it in the guide. */
async function openForm(phone: Phone) {
  await openGuide(phone)
  for (const choice of ['我是妈妈', '有宝宝啦']) await row(phone, choice).click()
  await row(phone, '小名：').waitFor()
}

const isHome = async (phone: Phone) => {
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.locator('.pages > .page').nth(1).waitFor({ state: 'detached' })
}

test('both parents change the child\'s card at once, and both phones show it all', async () => {
  const her = await openHome(system, { mobile: '13800000001' })
  await openForm(her)
  await fillIn(her, '欧阳小满')
  await press(her, '创建')
  await isHome(her)
  await openChild(her)
  await press(her, '邀请家人')
  const card = her.page.getByRole('img', { name: '邀请码' })
  const invitation = (await card.getAttribute('alt'))!.replace('邀请码：', '')
  await card.click()

  const him = await openHome(system, { mobile: '13800000002' })
  await openGuide(him)
  for (const choice of ['我是爸爸', '我收到的是邀请码']) await row(him, choice).click()
  await him.page.getByLabel('邀请码').fill(invitation)
  await press(him, '确认')
  await press(him, '确认加入')
  await him.page.getByRole('heading', { name: '记录工具' }).waitFor()
  await openChild(him)

  await her.keepApp()
  await her.goOffline()
  await choose(her, '血型:', 'AB型')
  await choose(him, '性别:', '男孩')
  await her.goOnline()
  for (const phone of [her, him]) {
    await row(phone, '血型:').filter({ hasText: 'AB型' }).waitFor()
    await row(phone, '性别:').filter({ hasText: '男孩' }).waitFor()
    for (const relation of ['妈妈', '爸爸']) await phone.page.getByText(relation, { exact: true }).last().waitFor()
  }
})

test('whoever leaves while the child\'s calendar is made finds it once, however often he tries', async () => {
  const phone = await openHome(system, { mobile: '13800000003' })
  await openForm(phone)
  await fillIn(phone, '小雨')
  const goOn = system.freeze()
  await press(phone, '创建')
  await phone.page.getByRole('progressbar').waitFor()
  await phone.page.goBack()
  await isHome(phone)

  await openForm(phone)
  await row(phone, '小名：').filter({ hasText: '小雨' }).waitFor()
  await press(phone, '创建')
  await phone.page.getByRole('progressbar').waitFor()
  goOn()
  await isHome(phone)
  await atRest(phone.page)
  expect(await phone.page.getByRole('dialog').count()).toBe(0)
  const children = () => phone.page.evaluate(`phone.pages.getUserRoles().map((it) => it.getRoleName())`)
  expect(await children()).toEqual(['我的日历', '小雨'])
})

test('from her tools a mother turns to her child\'s timeline and to its tools, and back to her own', async () => {
  const phone = await openHome(system, { mobile: '13800000004' })
  const { page } = phone
  await openForm(phone)
  await fillIn(phone, '小荷')
  await press(phone, '创建')
  await isHome(phone)
  await page.evaluate(`void phone.pages.toNamed('/home/menstruation')`)
  await page.getByRole('checkbox', { name: /^任务/ }).click()
  await press(phone, '下一步')

  const child = page.getByRole('note', { name: '日历：小荷' }).first()
  const isTurned = () => page.locator('.pager').first().evaluate(({ scrollLeft, clientWidth }) => scrollLeft === clientWidth)
  await page.getByRole('heading', { name: '记录工具' }).waitFor()
  await atRest(page)
  await swipe(page, { x: 330, y: 600 }, -260)
  await expect.poll(isTurned).toBe(true)
  await page.goBack()
  await expect.poll(isTurned).toBe(false)
  await atRest(page)
  await press(phone, '菜单')
  await press(phone, '小荷')
  await child.waitFor()
  await press(phone, '记录')
  await expect.poll(isTurned).toBe(true)
  await page.goBack()
  await expect.poll(isTurned).toBe(false)
  await press(phone, '返回')
  await child.waitFor({ state: 'detached' })
})
