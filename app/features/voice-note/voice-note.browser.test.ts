import { beforeAll, expect, test } from 'vitest'
import { giveMicrophone } from '#app/features/voice/testing/microphone.ts'
import { openHome, press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

let phone: Phone

beforeAll(async () => {
  phone = await openHome(await startSystem(), { alone: true })
  await openRecorder()
  await press(phone, '开始录音')
  await press(phone, '稍后再说')
  await press(phone, '开始录音')
  await press(phone, '授权使用')
  await told('没有麦克风权限，请在系统设置中允许后再试')
  await giveMicrophone(phone)
})

const told = (text: string) => phone.page.getByText(text).waitFor()
const recordings = () => phone.page.getByRole('article').getByRole('button', { name: '播放录音' })

async function openRecorder() {
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.evaluate(`void phone.pages.toNamed('/samples')`)
  for (const name of ['VoiceNote', '录一段语音']) await phone.page.getByText(name, { exact: true }).click()
}

async function record() {
  await openRecorder()
  await press(phone, '开始录音')
  await phone.page.getByText(/^00:00:(?!0[01])/).waitFor()
}

/** In bytes. */
const kept = () =>
  phone.page.evaluate(async () => {
    const root = await navigator.storage.getDirectory()
    const folder = await (await root.getDirectoryHandle('Nimbra')).getDirectoryHandle('Photo', { create: true })
    let size = 0
    for await (const file of folder.values()) size += (await (file as FileSystemFileHandle).getFile()).size
    return size
  })

test("what the app's end cuts off is a record at the next start, and plays to where it was paused", async () => {
  await record()
  await press(phone, '暂停')
  await expect.poll(kept).toBeGreaterThan(5000)
  await phone.kill()
  await phone.open()
  await recordings().click()
  await phone.page.getByRole('article').getByRole('button', { name: '暂停' }).waitFor()
  await recordings().waitFor()

  await phone.open()
  await recordings().waitFor()
  expect(await recordings().count()).toBe(1)
})

test('a full phone pauses the recording; with room again it goes on, and nothing is missing', async () => {
  await giveMicrophone(phone)
  await record()
  const origin = new URL(phone.page.url()).origin
  const session = await phone.page.context().newCDPSession(phone.page)
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await told('手机的存储空间满了')
  await session.send('Storage.overrideQuotaForOrigin', { origin })
  await press(phone, '继续')
  await press(phone, '完成')
  await phone.page.getByRole('button', { name: '完成', exact: true }).waitFor({ state: 'detached' })
  await phone.open()
  await recordings().nth(1).waitFor()
})
