/*
 * These tests cover ways into the app besides the usual code login: a password reset, a QR code
 * scanned by a phone that is logged in, and a web page embedded in the app. They share one system,
 * started once, and the two that log in use different numbers. Pages are opened by route name
 * through the page's own global, and then worked through their visible buttons.
 */
import { beforeAll, expect, test } from 'vitest'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { holdBeforeCamera } from './camera.ts'
import { openHome, passGuide, press } from './entrance.ts'

let system: System

beforeAll(async () => {
  system = await startSystem()
})

/** No other page leads there. */
const open = (phone: Phone, name: string, argv?: unknown) =>
  phone.page.evaluate(`void phone.pages.toNamed('${name}', { argv: ${JSON.stringify(argv)} })`)
const told = (phone: Phone, text: string) => phone.page.getByRole('status').getByText(text).waitFor()
/**
 * Pages below the current one may still hold a field with the same label, so the last one is
 * taken.
 */
const fill = (phone: Phone, name: string, text: string) => phone.page.getByLabel(name, { exact: true }).last().fill(text)

test('a forgotten password is replaced with a code, and the new one logs in', async () => {
  const mobile = '13800000001'
  const phone = await openHome(system, { mobile })
  await open(phone, '/login')
  await fill(phone, '手机号', mobile)
  // The same word is refused here and accepted after the reset, so nothing but the reset can
  // account for the later login.
  await fill(phone, '密码', '小满')
  await phone.page.getByText('我已阅读并同意').last().click()
  await press(phone, '登录')
  await told(phone, '手机号或密码错误')

  await press(phone, '忘记密码')
  await fill(phone, '新密码', '小满')
  await fill(phone, '手机号', mobile)
  await press(phone, '获取验证码')
  // The code is read from the system, and only after '获取验证码' was pressed, since that press asks
  // for it.
  await fill(phone, '验证码', await system.smsCode(mobile))
  await press(phone, '确认修改')
  await told(phone, '修改成功')
  await press(phone, '登录')
  await press(phone, '跳过')
  await press(phone, '我的')
})

/** What the other device shows, as it is drawn there. */
async function codeOn({ page }: Phone) {
  const code = page.getByRole('img', { name: '二维码' })
  // The last number of the view box is taken as the side of the square: '0 0 29 29' would give 29.
  const size = Number((await code.getAttribute('viewBox'))!.split(' ').at(-1))
  return { size, path: (await code.locator('path').getAttribute('d'))! }
}

test('another device is let in by its code, and its new user gives himself a name that his phone shows, too', async () => {
  const [phone, desktop] = [await openHome(system, { mobile: '13800000002' }), await openPhone(system)]
  await passGuide(desktop)
  // Refusal comes first, so the same pair of devices also shows that a refused desktop can ask
  // again and then be let in.
  for (const answer of ['取消登录', '授权登录']) {
    await open(desktop, '/qrlogin')
    // The drawn code has to be before the camera before the scanner opens. It is read anew in each
    // round, because the desktop opens its page again.
    await holdBeforeCamera(phone, await codeOn(desktop))
    await open(phone, '/scanner')
    await press(phone, answer)
    if (answer === '取消登录') await press(desktop, '重新扫描')
  }
  await fill(desktop, '昵称', '小满的爸爸')
  await press(desktop, '确认')
  // The name was typed on the desktop, so on the phone it can only have come through the system.
  for (const each of [desktop, phone]) {
    await press(each, '我的')
    await each.page.getByRole('heading', { name: '小满的爸爸' }).waitFor()
  }
})

test('a web page inside the app asks for its version, twice at once, and closes itself', async () => {
  const phone = await openPhone(system)
  await passGuide(phone)
  const address = await phone.page.evaluate(() => `${location.origin}/zh/duskleaf/help/sync`)
  await open(phone, '/webview', { url: address, title: '帮助' })
  // Evaluating on a locator inside the frame runs the script in the embedded page, where
  // `tindraApp` is looked up.
  const page = phone.page.frameLocator('iframe').locator('html')
  await phone.page.getByRole('progressbar').waitFor({ state: 'detached' })
  // Each callback puts its own name before the version. If the second request replaced the first
  // one's callback, one promise would never settle or the names would not match.
  const ask = (name: string) => `new Promise((done) => tindraApp.getAppVersion((version) => done('${name} ' + version)))`
  expect(await page.evaluate(`Promise.all([${ask('first')}, ${ask('second')}])`)).toEqual(['first 1.0.0+1', 'second 1.0.0+1'])
  await page.evaluate('tindraApp.closeWebView()')
  await phone.page.locator('iframe').waitFor({ state: 'detached' })
})
