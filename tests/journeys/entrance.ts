import { Client } from '#server/testing/client.ts'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe } from '#tests/support/finger.ts'
import { openPhone, type Phone, type PhoneOptions } from '#tests/support/phone.ts'
import type { System } from '#tests/support/system.ts'

/**
 * What has just closed takes further taps for a moment, and what opens is still on its way: a button that can't be
 * touched yet would be scrolled to, and turn its page.
 */
export async function press({ page }: Phone, name: string) {
  await page.locator('.shield').first().waitFor({ state: 'detached' })
  const button = page.getByRole('button', { name, exact: true }).last()
  await button.evaluate(pageArrives)
  await button.click()
}

const pageArrives = (button: Element) =>
  Promise.allSettled(button.closest('.pages > .page')?.getAnimations().map(({ finished }) => finished) ?? [])

interface HomeOptions extends PhoneOptions {
  mobile?: string
}

/** A new phone on the first home page, as most journeys begin. */
export async function openHome(system: System, { mobile = '13800000001', ...options }: HomeOptions = {}) {
  const phone = await openPhone(system, options)
  await passGuide(phone)
  await logIn(phone, system, mobile)
  return phone
}

/** A new phone's way past the guide and the agreement, to the log-in by telephone. */
export async function passGuide(phone: Phone) {
  for (const name of ['下一步', '下一步', '开始体验', '同意']) await press(phone, name)
  await openSmsLogin(phone)
}

export async function openSmsLogin(phone: Phone) {
  for (const name of ['更多方式登录', '手机号登录']) await press(phone, name)
}

/** From the log-in by telephone to the first home page, without the talk on the way. */
export async function logIn(phone: Phone, system: System, mobile: string) {
  await phone.page.getByLabel('请输入手机号').fill(mobile)
  await phone.page.getByText('我已阅读并同意').last().click()
  await press(phone, '获取验证码')
  await phone.page.getByLabel('请输入验证码').fill(await system.smsCode(mobile))
  await press(phone, '登录')
  await press(phone, '跳过')
  await phone.page.getByRole('button', { name: '我的' }).last().waitFor()
  // The pages of the way in are seen until they have left.
  await phone.page.locator('.pages > .page').nth(1).waitFor({ state: 'detached' })
}

/** Opens a row of 我的: its name is its title and what stands below it. */
export async function openMine(phone: Phone, row: string) {
  await press(phone, '我的')
  await phone.page.getByRole('button', { name: new RegExp(`^${row}`) }).last().click()
}

export async function logOut(phone: Phone) {
  await openMine(phone, '个人设置')
  for (const name of ['退出登录', '确定']) await press(phone, name)
}

/** In the form for a new child. */
export async function makeChild(phone: Phone, name: string) {
  const row = (title: string) => phone.page.getByRole('button', { name: title }).last()
  await row('宝宝昵称：').click()
  await phone.page.getByRole('textbox', { name: '宝宝昵称' }).fill(name)
  await press(phone, '确定')
  for (const [title, action] of [['宝宝生日：', '确定'], ['性别', '女孩']] as const) {
    await row(title).click()
    await press(phone, action)
  }
  await press(phone, '创建')
}

export async function publish(phone: Phone, text: string) {
  const field = phone.page.getByRole('textbox').last()
  await field.or(phone.page.getByRole('button', { name: '键盘' })).last().waitFor()
  if (!(await field.isVisible())) await press(phone, '键盘')
  await field.fill(text)
  await press(phone, '发送')
}

/** From today to yesterday: a finger beside the calendar goes from day to day. */
export async function openOtherDay(phone: Phone) {
  await press(phone, '选择日期')
  await phone.page.getByRole('button', { name: '关闭日历' }).waitFor()
  await atRest(phone.page)
  await swipe(phone.page, { x: 200, y: 600 }, -60)
  // The page turns when the day's cards are there.
  await phone.page.getByRole('button', { name: '返回今天' }).waitFor()
}

/** The other one has a place in the owner's calendar when he logs in on his phone. */
export async function shareCalendar(system: System, owner: string, other: string) {
  const logInAs = async (mobile: string) => {
    const client = await Client.open(`http://localhost:${system.port}`)
    const reply = await client.logIn(mobile, () => system.smsCode(mobile))
    return { client, calendar: reply.default_calendar.calendar }
  }
  const { calendar } = await logInAs(owner)
  const { client } = await logInAs(other)
  await client.call('/calender/join', { invite_code: `${calendar.id}-${calendar.invite_code}` })
}
