import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { Client } from '#server/testing/client.ts'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { logIn, passGuide, press, publish } from './entrance.ts'

const mother = '13800000001'
const father = '13800000002'

const card = (phone: Phone, text: string) => phone.page.getByRole('article').filter({ hasText: text })

async function openHome(system: System, options?: { alone: boolean }) {
  const phone = await openPhone(system, options)
  await passGuide(phone)
  await logIn(phone, system, mother)
  return phone
}

/** Someone else of the family, whose phone keeps the mother's calendar as well. */
async function joinCalendar(system: System) {
  const logInAs = async (mobile: string) => {
    const client = await Client.open(`http://localhost:${system.port}`)
    const reply = await client.logIn(mobile, () => system.smsCode(mobile))
    return { client, calendar: reply.default_calendar.calendar }
  }
  const { calendar } = await logInAs(mother)
  const { client } = await logInAs(father)
  await client.call('/calender/join', { invite_code: `${calendar.id}-${calendar.invite_code}` })
  return client
}

const textsAt = async (client: Client) =>
  (await client.download('DbMenstruation'))
    .filter((row) => !row.is_delete)
    .map(({ content }) => JSON.parse(content).voice_record.say)
    .sort()

async function addPhotos(phone: Phone) {
  const buffer = await readFile('app/platform/testing/beach.jpg')
  await press(phone, '相册')
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  await (await chooser).setFiles(['1.jpg', '2.jpg'].map((name) => ({ name, mimeType: 'image/jpeg', buffer })))
  for (const index of [0, 1]) await phone.page.getByRole('checkbox').nth(index).click()
  await press(phone, '确认 (2/4)')
  await phone.page.getByRole('button', { name: '移除照片' }).nth(1).waitFor()
}

async function remove(phone: Phone, text: string) {
  await card(phone, text).getByText(text, { exact: true }).click({ delay: 700 })
  await phone.page.getByRole('menuitem', { name: '删除' }).click()
  await press(phone, '删除')
  await card(phone, text).waitFor({ state: 'detached' })
}

async function edit(phone: Phone, text: string, edited: string) {
  await card(phone, text).getByText(text, { exact: true }).click()
  await phone.page.getByRole('region', { name: '内容' }).getByText(text).click()
  await phone.page.getByRole('textbox', { name: '内容' }).fill(edited)
  await press(phone, '完成')
  await press(phone, '返回')
  await card(phone, edited).waitFor()
}

test('an entry with photos reaches the whole family, and the assistant answers it', async () => {
  const system = await startSystem()
  const [phone, tablet] = [await openHome(system), await openHome(system)]
  const relative = await joinCalendar(system)
  await press(phone, '键盘')
  await addPhotos(phone)
  await phone.page.getByRole('textbox').fill('#生活 今天带宝宝去公园')
  await press(phone, '发送')

  for (const each of [phone, tablet]) {
    const entry = card(each, '今天带宝宝去公园')
    await entry.getByRole('button', { name: '照片 2' }).waitFor()
    await entry.getByText('测试回复').first().waitFor()
  }
  await expect.poll(() => textsAt(relative), { timeout: 10_000 }).toEqual(['今天带宝宝去公园'])
})

test('what happens without network is there after a restart, and arrives once', async () => {
  const system = await startSystem()
  const [phone, tablet] = [await openHome(system, { alone: true }), await openHome(system)]
  await publish(phone, '早上喝了牛奶')
  await card(tablet, '早上喝了牛奶').waitFor()

  await phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))
  await phone.goOffline()
  const written = ['外婆来了', '一起包饺子', '宝宝睡着了']
  for (const text of written) {
    await phone.page.getByRole('textbox').fill(text)
    await press(phone, '发送')
    await card(phone, text).waitFor()
  }
  await remove(phone, '早上喝了牛奶')
  await phone.kill()
  await phone.open()
  for (const text of written) await card(phone, text).waitFor()
  expect(await phone.page.getByRole('article').count()).toBe(3)
  await edit(phone, '外婆来了', '外公外婆来了')

  await phone.goOnline()
  for (const text of ['外公外婆来了', '一起包饺子', '宝宝睡着了']) await card(tablet, text).waitFor()
  await card(tablet, '早上喝了牛奶').waitFor({ state: 'detached' })
  expect(await tablet.page.getByRole('article').count()).toBe(3)
})
