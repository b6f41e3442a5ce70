import { beforeAll, expect, test } from 'vitest'
import { Client } from '#server/testing/client.ts'
import { openHome, openOtherDay, press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { giveMicrophone, speakFor } from './testing/microphone.ts'

const mobile = '13800000001'
let system: System
let phone: Phone

beforeAll(async () => {
  system = await startSystem()
  phone = await openHome(system, { mobile })
})

const told = (text: string) => phone.page.getByRole('status').getByText(text).waitFor()

const speak = (seconds: number) => speakFor(phone, seconds)

test('the first press asks for the microphone, and a refusal says what to do', async () => {
  await (await speak(0)).lift()
  await press(phone, '授权使用')
  await told('没有麦克风权限，请在系统设置中允许后再试')
})

test('what is said becomes a record, unless it is short or the finger leaves with it', async () => {
  await giveMicrophone(phone)
  await (await speak(0.5)).lift()
  await told('录音时间需要超过3秒哦')

  const finger = await speak(3)
  await finger.slide(-150, -300)
  await told('松开 取消发送')
  await finger.lift()

  await (await speak(3)).lift()
  await phone.page.getByText('（测试语音）').first().waitFor()
  expect(await phone.page.getByText(/^（测试语音）/).count()).toBe(1)
})

test('what was said before the link broke is understood, too', async () => {
  const finger = await speak(3)
  await phone.goOffline()
  await phone.page.waitForTimeout(1000)
  await phone.goOnline()
  await phone.page.waitForTimeout(3000)
  await finger.lift()
  await phone.page.getByText(/^（测试语音）收到一段 ([5-9]|\d\d)\.\d 秒的录音/).waitFor()
})

test('without a network the recording is kept and plays, and reaches the family later', async () => {
  await phone.keepApp()
  await phone.goOffline()
  await (await speak(3)).lift()
  await told('无法连接到服务器')
  await phone.page.getByRole('button', { name: '播放录音' }).first().click()
  await phone.page.getByRole('button', { name: '暂停' }).waitFor()

  await phone.goOnline()
  const relative = await Client.open(`http://localhost:${system.port}`)
  await relative.logIn(mobile, () => system.smsCode(mobile))
  const lengthOfKept = async () => {
    const records = JSON.stringify(await relative.download('DbMenstruation'))
    const [kept] = records.match(/http[^"\\]+\.wav\?(?!b=1)[^"\\]+/) ?? []
    return kept ? (await (await fetch(kept)).arrayBuffer()).byteLength : 0
  }
  await expect.poll(lengthOfKept).toBeGreaterThan(2 * 32_000)
})

test('what nobody has understood yet when the app ends is one record at the next start, on the day of the talk', async () => {
  phone = await openHome(system, { mobile: '13800000002', alone: true })
  await (await speak(0)).lift()
  await press(phone, '授权使用')
  await giveMicrophone(phone)
  // Without a link nobody would be waited for.
  await (await speak(3)).lift()
  await phone.page.getByText('（测试语音）').first().waitFor()
  await openOtherDay(phone)
  const finger = await speak(3)
  const goOn = system.freeze()
  await finger.lift()
  await expect.poll(() => phone.page.evaluate(hasUnsentRecording)).toBe(true)
  await press(phone, '返回今天')
  await phone.kill()
  goOn()
  await phone.open()
  await openOtherDay(phone)
  const isThere = () => phone.page.getByRole('article').filter({ hasNotText: '（测试语音）' }).waitFor()
  await isThere()

  await giveMicrophone(phone)
  await speak(3)
  await phone.kill()
  await phone.open()
  await isThere()
})

async function hasUnsentRecording() {
  const root = await navigator.storage.getDirectory()
  const app = await root.getDirectoryHandle('Nimbra')
  const folder = await app.getDirectoryHandle('Unsent', { create: true })
  for await (const file of folder.values()) if ((await (file as FileSystemFileHandle).getFile()).size) return true
  return false
}
