/*
 * Sets up, tries and takes off three kinds of lock on a phone in the browser: password, pattern,
 * and face or finger. The tests share one phone and find the switches by their names, so each has
 * to flip its lock off again at the end. The lock counts as open when the pages are no longer
 * inert.
 */
import { beforeAll, test } from 'vitest'
import { openHome, press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

let phone: Phone

/** Each test begins and ends on the lock's page, with no lock set. */
beforeAll(async () => {
  phone = await openHome(await startSystem())
  await openSettings()
})

async function openSettings() {
  await press(phone, '我的')
  await phone.page.getByRole('button', { name: '隐私与安全' }).click()
}

const tell = (state: string) => phone.page.evaluate(`phone.${state}`)
const flip = (name: string) => phone.page.getByRole('switch', { name }).click()
const isOn = (name: string) => phone.page.getByRole('switch', { name, checked: true }).waitFor()
const reads = (text: string) => phone.page.getByText(text, { exact: true }).waitFor()
const covered = () => phone.page.locator('.pages[inert]')

async function draw(...points: number[]) {
  const pad = phone.page.getByRole('img', { name: '图案' })
  // The sheet may still be on its way up.
  await pad.click({ trial: true })
  const { x, y, width } = (await pad.boundingBox())!
  // The points are numbered 0 to 8 from the top left, row by row. On a pad 300 wide, point 5 lies
  // 250 from the left and 150 from the top.
  const place = (point: number) =>
    [x + ((point % 3) + 0.5) * (width / 3), y + (Math.floor(point / 3) + 0.5) * (width / 3)] as const
  await phone.page.mouse.move(...place(points[0]!))
  await phone.page.mouse.down()
  for (const point of points) await phone.page.mouse.move(...place(point), { steps: 3 })
  await phone.page.mouse.up()
}

async function enter(hint: string, password: string) {
  await phone.page.getByLabel(hint).fill(password)
  await press(phone, '确定')
}

test('a new password is entered twice, and is asked for after the chosen delay', async () => {
  await flip('密码锁')
  await enter('请输入新的锁屏密码', '小满')
  await enter('请再一次输入密码，以确认', '小年')
  // A second entry that differs starts the whole thing over, so two more entries follow.
  await enter('两次输入的密码不一致，请重新输入', '小满')
  await enter('请再一次输入密码，以确认', '小满')
  await isOn('密码锁')
  await phone.page.getByRole('button', { name: '自动加锁时间' }).click()
  await press(phone, '确定')
  await reads('0s')

  await tell(`lifecycle.set('paused')`)
  await reads('叶 叶 手 记')
  // With a delay of 0s a short pause is enough to be asked for the password.
  await phone.page.waitForTimeout(600)
  await tell(`lifecycle.set('resumed')`)
  await enter('请输入解锁密码', '小年')
  await enter('密码错误，请重新输入', '小满')
  await covered().waitFor({ state: 'detached' })
  await flip('密码锁')
})

test('a new pattern is drawn twice, and opens the app after a start', async () => {
  await flip('图案锁')
  await draw(0, 1)
  await reads('至少连接3个点, 请重新绘制解锁图案')
  await draw(0, 2, 8)
  await reads('请再一次重新绘制一次解锁图案')
  await draw(0, 2, 4)
  await reads('两次绘制的图案不一致，请重新绘制')
  await draw(0, 2, 8)
  // The line from 0 to 2 runs over 1, and that from 2 to 8 over 5, so this is the same pattern as
  // 0, 2, 8.
  await draw(0, 1, 2, 5, 8)
  await isOn('图案锁')
  await isOn('多任务视图隐藏内容')

  await phone.page.reload()
  await phone.page.locator('#launch').waitFor({ state: 'detached' })
  await draw(0, 1, 2)
  await phone.page.goBack()
  await press(phone, '解锁')
  await draw(0, 2, 8)
  await covered().waitFor({ state: 'detached' })
  await openSettings()
  await flip('图案锁')
})

test('a face or finger opens the app where the phone knows its owner', async () => {
  await tell('biometrics.set({ enrolled: [] })')
  await flip('小脸蛋')
  await phone.page.getByRole('status').getByText('您的设备不支持本地认证').waitFor()
  await tell(`biometrics.set({ enrolled: ['fingerprint'] })`)
  await flip('小脸蛋')
  await isOn('小脸蛋')

  await phone.page.reload()
  await press(phone, '解锁')
  await phone.page.getByRole('alert').getByText('您还没有注册任何生物识别信息哦').waitFor()
  // The reload leaves the phone with no finger enrolled, so it has to be given one again before
  // the lock opens.
  await tell(`biometrics.set({ enrolled: ['fingerprint'] })`)
  await press(phone, '解锁')
  await covered().waitFor({ state: 'detached' })
  await openSettings()
  await flip('小脸蛋')
})
