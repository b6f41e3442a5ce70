/*
 * Drives the whole app in a browser, with a microphone given to it, and measures the sound that
 * really lies in the phone's storage. The first test ends the app in the middle of a recording,
 * the second lets the storage run full. Both use the same phone, so the second finds what the
 * first has left.
 */
import { beforeAll, expect, test } from 'vitest'
import { giveMicrophone } from '#app/features/voice/testing/microphone.ts'
import { openHome, press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

let phone: Phone

beforeAll(async () => {
  phone = await openHome(await startSystem(), { alone: true })
})

const told = (text: string) => phone.page.getByText(text).waitFor()
const recordings = () => phone.page.locator('article').getByLabel('播放录音')

async function record() {
  await giveMicrophone(phone)
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.evaluate(`void phone.pages.toNamed('/samples')`)
  for (const name of ['VoiceNote', '录一段语音']) await phone.page.getByText(name, { exact: true }).click()
  await press(phone, '开始录音')
  // Waits until the counter has passed 00:00:00 and 00:00:01, so about two seconds are recorded.
  await phone.page.getByText(/^00:00:(?!0[01])/).waitFor()
}

/** How much can be played of all that lies on the phone. */
const secondsKept = () =>
  phone.page.evaluate(async () => {
    const root = await navigator.storage.getDirectory()
    // Before the first recording the folder may not exist; creating it makes the sum 0 instead of
    // an error.
    const folder = await (await root.getDirectoryHandle('Nimbra')).getDirectoryHandle('Photo', { create: true })
    let seconds = 0
    for await (const handle of folder.values()) {
      const sound = await (await (handle as FileSystemFileHandle).getFile()).arrayBuffer()
      seconds += (await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(sound)).duration
    }
    return seconds
  })

test("what the app's end cuts off is one record at the next start, up to where it was paused", async () => {
  await record()
  await press(phone, '暂停')
  await expect.poll(secondsKept).toBeGreaterThan(1.5)
  await phone.kill()
  await phone.open()
  await recordings().waitFor()
  // A second start would make a second record if the first had not ended the draft.
  await phone.open()
  await recordings().waitFor()
  expect(await recordings().count()).toBe(1)
})

test('a full phone pauses the recording; with room again it goes on, and nothing is missing', async () => {
  const before = await secondsKept()
  await record()
  const origin = new URL(phone.page.url()).origin
  const session = await phone.page.context().newCDPSession(phone.page)
  // With one byte of room the next piece can't be written; it waits in memory and the controller
  // pauses.
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await told('手机的存储空间满了')
  await session.send('Storage.overrideQuotaForOrigin', { origin })
  await press(phone, '继续')
  await press(phone, '完成')
  // Counted from zero, this is the second recording, after the one from the first test.
  await recordings().nth(1).waitFor({ state: 'attached' })
  expect(await secondsKept()).toBeGreaterThan(before + 2.5)
})
