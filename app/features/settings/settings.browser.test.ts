/*
 * Walks through the settings on a running phone and checks that they take effect on the timeline.
 * Both tests share one phone and one system, so settings and place carry over: each has to end
 * where the next can begin.
 */
import { beforeAll, expect, test } from 'vitest'
import { giveMicrophone, holdTalkButton } from '#app/features/voice/testing/microphone.ts'
import { openHome, press, publish } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

let phone: Phone

// Started once for the whole file.
beforeAll(async () => {
  phone = await openHome(await startSystem())
})

/** A row's name is its title and all that stands below and beside it. */
const open = (row: string) => phone.page.getByRole('button', { name: new RegExp(`^${row}`) }).last().click()
const flip = (name: string) => phone.page.getByRole('switch', { name }).click()

/**
 * Starts from a screen that shows the '我的' button, so a test has to be back on the timeline before
 * it opens another row.
 */
async function openSettings(row: string) {
  await press(phone, '我的')
  await open(row)
}

async function backToTimeline() {
  await press(phone, '返回')
  await press(phone, '记录')
}

test('who has switched the microphone off reads where to switch it on, and then speaks at once', async () => {
  await giveMicrophone(phone)
  await openSettings('隐私与安全')
  await flip('麦克风权限')
  await backToTimeline()
  // Lifted at once, as only the notice matters here.
  await (await holdTalkButton(phone)).lift()
  await phone.page.getByRole('status').getByText('麦克风已关闭，请在“我的”的“隐私与安全”中打开').waitFor()

  await openSettings('隐私与安全')
  await flip('麦克风权限')
  await backToTimeline()
  const finger = await holdTalkButton(phone)
  await phone.page.getByRole('status').getByText('松开 发送').waitFor()
  await finger.lift()
})

test('the timeline that is open already follows theme, cards and zen mode, with half a text and the way back', async () => {
  await publish(phone, '今天下雪了')
  // A locator looks the field up anew at each use, so it still works after the timeline has been
  // left and shown again.
  const written = phone.page.getByRole('textbox').last()
  // Filled but not sent: this half text has to outlast the changes below.
  await written.fill('我们')
  await openSettings('主题与风格')
  await phone.page.getByRole('radio', { name: '深色' }).click()
  // Waits until the theme has really changed before going on.
  await phone.page.locator('[data-theme=dark]').waitFor()
  await open('首页列表风格')
  await phone.page.getByRole('radio', { name: '卡片' }).click()
  await press(phone, '选好啦')
  await flip('禅定模式')
  await backToTimeline()
  await phone.page.locator('article .note', { hasText: '今天下雪了' }).waitFor()
  await expect.poll(() => written.inputValue()).toBe('我们')
  await press(phone, '菜单')
  await press(phone, '日历')
  await phone.page.getByRole('button', { name: '关闭日历' }).waitFor()
  await written.click()
  await written.fill('我们在看雪')
  await press(phone, '菜单')
  await press(phone, '关闭禅定模式')
  // The button's return shows that zen mode is off.
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await expect.poll(() => written.inputValue()).toBe('我们在看雪')
})
