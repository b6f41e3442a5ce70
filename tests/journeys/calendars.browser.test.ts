import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { makeChild, openHome, openMine, press, publish } from './entrance.ts'

const top = ({ page }: Phone) => page.locator('.pages > .page').last()

/** Whose records the page says it shows and takes. */
const names = (phone: Phone, calendar: string) => top(phone).getByRole('note', { name: `日历：${calendar}` }).first().waitFor()
const isOwn = (phone: Phone) => expect.poll(() => top(phone).getByRole('note').count()).toBe(0)

const tool = (phone: Phone, name: string) => top(phone).getByRole('button', { name: new RegExp(`^${name}`) }).click()

async function choose(phone: Phone, ...answers: string[]) {
  for (const answer of answers) {
    await phone.page.getByRole('button', { name: new RegExp(`^${answer}`) }).last().click()
    await press(phone, '下一步')
  }
}

async function chooseTools(phone: Phone) {
  await openMine(phone, '记录工具')
  for (const name of ['日常打卡', '记账']) await phone.page.getByRole('checkbox', { name: new RegExp(`^${name}`) }).click()
  await press(phone, '下一步')
}

/** From the page that says that a calendar was made; answers with the code that lets others in. */
async function begin(phone: Phone) {
  await press(phone, '邀请家人、朋友')
  const card = phone.page.getByRole('img', { name: '邀请码' })
  const code = (await card.getAttribute('alt'))!.replace('邀请码：', '')
  await card.click()
  await press(phone, '立即开始记录')
  return code
}

async function join(phone: Phone, code: string) {
  await phone.page.getByLabel('邀请码').fill(code)
  await press(phone, '确认')
  await press(phone, '确认加入')
  await readNotice(phone, '加入成功')
}

/** Until it is gone it lies on the menu's button. */
async function readNotice({ page }: Phone, words: string) {
  await page.locator('.notice', { hasText: words }).click()
  await page.locator('.notice').waitFor({ state: 'detached' })
}

async function openForm(phone: Phone, form: string) {
  await tool(phone, '日常打卡')
  await press(phone, '添加记录')
  await phone.page.getByRole('tab', { name: '宝宝' }).click()
  await names(phone, '小满')
  await phone.page.getByRole('button', { name: new RegExp(`^${form}`) }).last().click()
}

test('parents keep a calendar for their child, one for their own parents and their diaries, and nothing lands in another', async () => {
  const system = await startSystem()
  const her = await openHome(system, { mobile: '13800000001', alone: true })
  await chooseTools(her)
  await choose(her, '创建家庭档案', '宝宝成长日记')
  await makeChild(her, '小满')
  const child = await begin(her)
  await names(her, '小满')
  for (const button of ['菜单', '添加宝宝']) await press(her, button)
  await makeChild(her, '小满')
  await readNotice(her, '小满已经在“我的宝宝”里了')
  for (const button of ['返回', '菜单', '添加日历']) await press(her, button)
  await her.page.getByRole('button', { name: /^父母生活助手/ }).click()
  await press(her, '创建')
  const parents = await begin(her)
  await names(her, '父母')

  const him = await openHome(system, { mobile: '13800000002' })
  await chooseTools(him)
  await choose(him, '输入邀请码')
  await join(him, child)
  await names(him, '小满')
  for (const button of ['菜单', '输入邀请码']) await press(him, button)
  await join(him, parents)
  await names(him, '父母')
  for (const button of ['菜单', '小满']) await press(him, button)
  await names(him, '小满')

  // A night, from her own tools.
  await press(her, '返回')
  await isOwn(her)
  await openForm(her, '宝宝睡眠')
  await press(her, '开始计时')
  await her.kill()
  await her.open()
  await openMine(her, '记录工具')
  await names(her, '父母')
  await press(her, '返回')
  await openForm(her, '宝宝睡眠')
  await press(her, '停止计时')
  await press(her, '完成')
  await press(her, '返回')
  await names(her, '小满')

  // An expense and a bottle, from the child's.
  await tool(him, '记账')
  await press(him, '立即开始记账')
  await names(him, '小满')
  await publish(him, '奶粉花了238元')
  await press(him, '返回')
  await top(him).getByRole('button', { name: /奶粉花了238元/ }).waitFor()
  await press(him, '返回')
  await openForm(him, '奶瓶')
  await him.page.getByRole('textbox', { name: '奶量' }).fill('120')
  await press(him, '完成')
  await press(him, '返回')
  for (const phone of [her, him]) for (const entry of ['宝宝睡眠', '120毫升']) await top(phone).getByText(entry).first().waitFor()

  // Their own tabs are as they left them.
  await press(him, '返回')
  for (const [phone, diary] of [[her, '妈妈自己的一天'], [him, '爸爸自己的一天']] as const) {
    for (const button of ['返回', '返回', '光阴']) await press(phone, button)
    await phone.page.getByRole('tab', { name: '记账' }).click()
    await phone.page.getByText('立即开始记账').waitFor()
    await press(phone, '记录')
    await isOwn(phone)
    await publish(phone, diary)
    await phone.page.getByRole('article').filter({ hasText: diary }).waitFor()
    await expect.poll(() => phone.page.getByRole('article').count()).toBe(1)
  }

  // What was begun on one page of a calendar goes on above it, and is sent once.
  const { page } = her
  await page.getByRole('textbox').last().fill('午饭花了30元')
  for (const button of ['光阴', '立即开始记账']) await press(her, button)
  await expect.poll(() => top(her).getByRole('textbox').last().inputValue()).toBe('午饭花了30元')
  await press(her, '发送')
  await top(her).getByRole('article').filter({ hasText: '午饭花了30元' }).waitFor()
  for (const button of ['返回', '记录']) await press(her, button)
  await expect.poll(() => page.getByRole('textbox').last().inputValue()).toBe('')
})
