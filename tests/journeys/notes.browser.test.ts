/*
 * Makes a note with a recording while the phone is offline, deletes the recording and brings it
 * back, kills the app, and then plays the recording on a second device. The note must first
 * survive the restart on the phone itself, still without network. Only then does the phone go
 * online, so what the tablet plays was recorded before the restart.
 */
import { expect, test } from 'vitest'
import { giveMicrophone } from '#app/features/voice/testing/microphone.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

async function openNotes(phone: Phone) {
  // Waits for the home page first, since after a start the app has to be up before it can be sent
  // to another page.
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.evaluate(`void phone.pages.toNamed('/home/menstruation/notes')`)
  await phone.page.getByRole('heading', { name: '全部备忘录' }).waitFor()
}

/** Whether the next thing that is played is really heard: a short recording has ended before anybody looks. */
async function hearNext({ page }: Phone) {
  const heard = await page.evaluateHandle(() => {
    const { play } = HTMLMediaElement.prototype
    const { promise, resolve } = Promise.withResolvers<boolean>()
    // The real play runs first, and the promise is fulfilled only once playback has begun. If play
    // fails, the promise stays open and the test runs into its time limit.
    HTMLMediaElement.prototype.play = async function () {
      await play.call(this)
      resolve(true)
    }
    // Wrapped in an object because evaluateHandle would wait for a bare promise, and nothing is
    // played before the caller has pressed the button.
    return { promise }
  })
  return () => heard.evaluate(({ promise }) => promise)
}

test('a recording that was deleted and brought back offline outlives the app and plays on the other phone', async () => {
  const system = await startSystem()
  const [phone, tablet] = [await openHome(system, { alone: true }), await openHome(system)]
  await giveMicrophone(phone)
  await openNotes(phone)
  await phone.keepApp()
  await phone.goOffline()
  await press(phone, '新建备忘录')
  await phone.page.getByRole('textbox', { name: '标题' }).fill('外婆唱的歌')
  await phone.page.locator('.document .lines').click()
  await phone.page.keyboard.insertText('记下来')
  await press(phone, '录音')
  // The lookahead refuses 00:00 and 00:01, so the recording goes on until the clock shows at least
  // 00:02.
  await phone.page.getByText(/^00:(?!0[01])/).waitFor()
  await press(phone, '停止录音')
  await press(phone, '删除录音')
  await press(phone, '撤销')
  await phone.page.getByRole('button', { name: '播放录音' }).waitFor()
  await phone.kill()
  await phone.open()
  await openNotes(phone)
  await phone.page.getByRole('button', { name: '播放录音' }).waitFor()
  await press(phone, '返回')
  await phone.page.getByRole('button', { name: /^外婆唱的歌/ }).waitFor()

  await phone.goOnline()
  await openNotes(tablet)
  await tablet.page.getByRole('button', { name: /^外婆唱的歌/ }).click()
  await tablet.page.getByText('记下来').waitFor()
  // Must come before the press, as a play that started earlier would not be noticed.
  const isHeard = await hearNext(tablet)
  await press(tablet, '播放录音')
  expect(await isHeard()).toBe(true)
})
