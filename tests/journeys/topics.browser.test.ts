/*
 * Topics are the tabs of the notes page, and these tests change them on one phone and read them on
 * another. The first test has two parents share a child's calendar, made through API clients
 * before the phones open. The second has two phones create the same topic offline and then merge.
 * Tab texts are compared as whole lists, so order, extra tabs and missing tabs are checked
 * together.
 */
import { expect, test } from 'vitest'
import { Client } from '#server/testing/client.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

const mother = '13800000001'
const father = '13800000002'
/**
 * The topics that are there before a test adds one, in tab order. New ones are expected after
 * them.
 */
const own = ['数图', '日记', '照片', '记账', '倒计时']

const topics = ({ page }: Phone) => page.getByRole('tab').allInnerTexts()
const shown = ({ page }: Phone) => page.getByRole('tab', { selected: true }).innerText()

/** A child's calendar that both parents have. */
async function shareChild(system: System) {
  const [one, other] = [await Client.open(`http://localhost:${system.port}`), await Client.open(`http://localhost:${system.port}`)]
  await one.logIn(mother, () => system.smsCode(mother))
  await other.logIn(father, () => system.smsCode(father))
  // This is JSON inside JSON: the attribute is turned into a string here, and then once more as
  // part of `child`.
  const attribute = JSON.stringify({ AppsCalendarBabyCard: { baby_name: '小满' } })
  const child = { uuid: 77, role_name: '小满', style: 'childrenCalendar', attribute }
  const { calendar } = await one.call('/calendar/create', { calendar: JSON.stringify(child), apps_user: '{}' })
  // The join code is put together from the id and the invite code in the reply to the creation, so
  // creating has to come first.
  await other.call('/calender/join', { invite_code: `${calendar.id}-${calendar.invite_code}` })
}

async function openChild(system: System, mobile: string) {
  const phone = await openHome(system, { mobile })
  // The user may have several roles, so the child's calendar is picked by its style and not by its
  // place.
  await phone.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ calendar }) => calendar.style === 'childrenCalendar')
    void phone.pages.toNamed('/home/dusk-leaf-notes', { arguments: { current } })
  }`)
  // The helper returns only when the five tabs stand there, so callers can press at once.
  await expect.poll(() => topics(phone)).toEqual(own)
  return phone
}

async function choose(phone: Phone, button: string, item: string) {
  await press(phone, button)
  await phone.page.getByRole('menuitem', { name: item }).click()
}

/** From the notes home, where the new topic is shown then. */
async function createTopic(phone: Phone, template: string, name: string) {
  await choose(phone, '管理主题', '创建')
  await phone.page.getByRole('button', { name: template, exact: true }).click()
  await press(phone, `创建 ${template}`)
  await phone.page.getByLabel('主题名称').fill(name)
  await press(phone, '创建主题')
  await expect.poll(() => shown(phone)).toBe(name)
}

test('topics are made, named, ordered, hidden and deleted, and are the same for the family at once', async () => {
  const system = await startSystem()
  await shareChild(system)
  const phone = await openChild(system, mother)
  const relative = await openChild(system, father)
  await createTopic(phone, '照片集', '外婆家')
  await expect.poll(() => topics(relative)).toEqual([...own, '外婆家'])

  await choose(relative, '管理主题', '编辑')
  await choose(relative, '更多：外婆家', '编辑主题')
  await relative.page.getByLabel('主题名称').fill('回外婆家')
  await press(relative, '更新主题')
  await choose(relative, '更多：记账', '隐藏主题')
  const handles = relative.page.locator('.handle')
  // The last handle belongs to '回外婆家', which was added last. Dropped on the first, it moves to the
  // front: 数图, 日记, 照片, 倒计时, 回外婆家 becomes 回外婆家, 数图, 日记, 照片, 倒计时, with the hidden 记账 left out.
  await handles.last().dragTo(handles.first())
  await expect.poll(() => topics(phone)).toEqual(['回外婆家', '数图', '日记', '照片', '倒计时'])
  // Who looks at a page stays there.
  expect(await shown(phone)).toBe('回外婆家')

  await choose(relative, '更多：回外婆家', '删除主题')
  await press(relative, '确定')
  // The deleted topic is the very one that this phone was showing, so its tab has to go from an
  // open page, too.
  await expect.poll(() => topics(phone)).toEqual(['数图', '日记', '照片', '倒计时'])
})

test('a topic that two phones make without network becomes one, with what was written on both', async () => {
  const system = await startSystem()
  const phones = [await openHome(system), await openHome(system)]
  for (const phone of phones) {
    await press(phone, '光阴')
    await phone.keepApp()
    await phone.goOffline()
  }
  // Both phones are offline by now, so neither can know of the other's topic while it makes its
  // own.
  for (const [index, phone] of phones.entries()) {
    await createTopic(phone, '倒计时', '旅行')
    await press(phone, '添加我的第一个倒数日')
    // The first phone writes '去海边' and the second '去爬山'. With different titles it shows if the
    // merge drops one side.
    await phone.page.getByLabel('标题').fill(['去海边', '去爬山'][index]!)
    await press(phone, '创建')
  }
  for (const phone of phones) await phone.goOnline()
  for (const phone of phones) {
    for (const title of ['去海边', '去爬山']) await phone.page.getByText(title).waitFor()
    // A single '旅行' after the five says that the two topics became one, while both titles above
    // say that nothing in them was lost.
    await expect.poll(() => topics(phone)).toEqual([...own, '旅行'])
  }

  // What was in a topic outlives it, also on a page that is open.
  const [phone, other] = phones as [Phone, Phone]
  for (const each of phones) await press(each, '取消')
  // The second phone looks at the built-in '倒计时' before the deletion, so the two entries have to
  // turn up there without the page being opened again.
  await other.page.getByRole('tab', { name: '倒计时' }).click()
  await choose(phone, '管理主题', '编辑')
  await choose(phone, '更多：旅行', '删除主题')
  await press(phone, '确定')
  await expect.poll(() => topics(other)).toEqual(own)
  for (const title of ['去海边', '去爬山']) await other.page.getByText(title).waitFor()
})
