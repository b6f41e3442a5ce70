/*
 * Leads new phones through guide, agreement, log-in and the assistant's questions, with the
 * mistakes and breaks that may happen on the way. One system serves all tests but the last, and
 * the accounts are kept apart by their mobile numbers. On the home page the tests also share one
 * phone, which passes from account to account, so they depend on their order.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { logIn, logOut, openHome, openSmsLogin, passGuide, press, publish } from './entrance.ts'

const mobile = '13800000001'
let system: System

beforeAll(async () => {
  system = await startSystem()
})

const told = (phone: Phone, text: string) => phone.page.getByRole('status').getByText(text).waitFor()
/** A tap on what the assistant is saying ends it. */
const question = (phone: Phone) => phone.page.getByRole('button', { name: /我是叶叶|名字呢|叶叶你/ })
const field = (phone: Phone, name: string) => phone.page.getByLabel(name)

test('a first start leads past the agreement and the assistant to the home page', async () => {
  const phone = await openPhone(system)
  const asked: string[] = []
  // Listens before the first press, so a request posted ahead of the agreement is noted. Refusing
  // and starting again must leave the list empty.
  phone.page.on('request', (request) => void (request.method() === 'POST' && asked.push(request.url())))

  for (const name of ['下一步', '下一步', '开始体验', '拒绝', '开始体验']) await press(phone, name)
  expect(asked).toEqual([])
  await press(phone, '同意')
  await openSmsLogin(phone)

  // The code is looked up under the bare number below, so the country code and the space must not
  // reach the server as part of it.
  await field(phone, '请输入手机号').fill(`+86 ${mobile}`)
  await press(phone, '获取验证码')
  // The box for the agreement was not ticked here, unlike in logIn, so the app asks for consent
  // before it sends a code.
  await press(phone, '同意')
  const code = await system.smsCode(mobile)
  // Typed twice over, 1234 becomes 12341234, and the log-in must still succeed.
  await field(phone, '请输入验证码').fill(`${code}${code}`)
  await press(phone, '登录')

  await question(phone).click()
  await field(phone, '我叫').fill('小叶子的妈妈')
  await press(phone, '下一步')
  // Whoever hears the next question out has had his answer stored.
  await phone.page.getByRole('button', { name: '女' }).waitFor()
  // Opened anew between two questions, the assistant has to go on with the second instead of
  // asking for the name again.
  await phone.open()
  await question(phone).click()
  await press(phone, '女')
  await press(phone, '下一步')
  await question(phone).click()
  await press(phone, '下一步')
  await press(phone, '我的')
  await phone.page.getByRole('heading', { name: '小叶子的妈妈' }).waitFor()

  await phone.open()
  await press(phone, '我的')
  await phone.page.getByRole('heading', { name: '小叶子的妈妈' }).waitFor()
})

test('whatever goes wrong on the way is told, and nothing typed is lost', async () => {
  const mobile = '13800000002'
  const phone = await openPhone(system)
  await passGuide(phone)
  await field(phone, '请输入手机号').fill(mobile)
  await phone.page.getByText('我已阅读并同意').last().click()
  await press(phone, '获取验证码')
  const code = await system.smsCode(mobile)

  // The wrong code must not be the right one by chance: if 0000 was sent, 1111 is typed.
  await field(phone, '请输入验证码').fill(code === '0000' ? '1111' : '0000')
  await press(phone, '登录')
  await told(phone, '验证码错误或已过期')

  await phone.goOffline()
  await field(phone, '请输入验证码').fill(code)
  await press(phone, '登录')
  await told(phone, '没有连上网络，请检查后再试一次')
  await phone.goOnline()
  expect(await field(phone, '请输入手机号').inputValue()).toBe(mobile)
  // Neither number nor code is typed again; the log-in works only if both are still in their
  // fields.
  await press(phone, '登录')
  await press(phone, '跳过')
  await press(phone, '记录')
})

describe('on the home page', () => {
  let phone: Phone

  beforeAll(async () => {
    phone = await openHome(system, { mobile: '13800000003' })
  })

  test('the tabs stay as they were left, and the way back leads through the first one', async () => {
    const isShown = (tab: string) => phone.page.locator('[aria-current=page]', { hasText: tab }).waitFor()
    // Keeps hold of the element itself, not of a way to find it. If the tab were built anew,
    // isConnected would be false, even with the same content on the screen.
    const firstPage = await phone.page.locator('nav').evaluateHandle((bar) => bar.previousElementSibling!.querySelector('main'))
    await press(phone, '心空')
    await isShown('心空')
    await phone.page.goBack()
    await isShown('记录')
    expect(await firstPage.evaluate((page) => page!.isConnected)).toBe(true)
  })

  // The account before is whoever the phone was left with: 13800000003 in the first case,
  // 13800000004 in the second.
  test.each([
    ['after he has logged out', '13800000004', () => logOut(phone).then(() => openSmsLogin(phone))],
    ['on a page over the open app', '13800000005', () => phone.page.evaluate(`void phone.pages.toNamed('/sms-login')`)],
  ])('who logs in %s sees nothing of the account before', async (_, next, openLogin) => {
    await publish(phone, '宝宝会叫妈妈了')
    const card = phone.page.getByText('宝宝会叫妈妈了')
    // Without having seen the card first, the count of 0 below would prove nothing.
    await card.waitFor()

    await openLogin()
    await logIn(phone, system, next)
    // count() doesn't wait, so the empty day has to be on the screen before the cards are counted.
    await phone.page.getByText('这一天还没有记录').waitFor()
    expect(await card.count()).toBe(0)
  })
})

test('where WeChat is installed it logs in as well', async () => {
  // Needs a system of its own, because the stub is switched on at the start.
  const phone = await openPhone(await startSystem({ WECHAT_STUB: 'on' }))
  await press(phone, '下一步')
  await phone.page.evaluate(`phone.wechat.set({ isInstalled: true, code: 'family' })`)
  for (const name of ['下一步', '开始体验', '同意', '微信登录', '同意']) await press(phone, name)
  await question(phone).waitFor()
  for (const name of ['跳过', '我的']) await press(phone, name)
})
