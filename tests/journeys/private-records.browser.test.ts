/*
 * Checks the storage modes by looking through the files of the server itself. In the first test a
 * phone writes and speaks in two modes that keep records on the phone, and nothing of it may turn
 * up on the server until the user moves it there. In the second test one member of a shared
 * calendar makes it private, and what the other one writes meanwhile arrives after the way back to
 * the cloud. Both tests change modes through the same pages and return home by goHome.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { giveMicrophone, speakFor } from '#app/features/voice/testing/microphone.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press, publish, shareCalendar } from './entrance.ts'

const photo = await readFile('app/platform/testing/beach.jpg')

/** Whether the server has written it anywhere. */
async function isKept({ dataDir }: System, content: string | Buffer) {
  // Goes through all folders below the data directory and compares raw bytes, so it doesn't matter
  // in which file something lies. A string is looked for as UTF-8.
  const entries = await readdir(dataDir, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => entry.isFile())
  const contents = await Promise.all(files.map(({ parentPath, name }) => readFile(join(parentPath, name))))
  return contents.some((bytes) => bytes.includes(content))
}

async function choose(phone: Phone, mode: string) {
  // The last match is taken because pages that were opened before can still be there underneath.
  // It ends on the page of the modes, from which goHome needs its two steps back.
  for (const name of ['我的', /^数据管理/, /^存储模式选择/]) await phone.page.getByRole('button', { name }).last().click()
  await phone.page.getByRole('radio', { name: mode }).click()
}

async function goHome(phone: Phone) {
  for (let page = 0; page < 2; page++) await press(phone, '返回')
  await press(phone, '记录')
}

/**
 * Speaks for 3 and then lifts the finger, which ends the recording.
 */
const speak = async (phone: Phone) => (await speakFor(phone, 3)).lift()

async function writeWithPhoto(phone: Phone, text: string) {
  await press(phone, '键盘')
  await press(phone, '相册')
  await press(phone, '暂不授权')
  // Listening starts before the press and is awaited after it; otherwise the chooser could open
  // before anybody waits for it.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  await (await chooser).setFiles([{ name: '1.jpg', mimeType: 'image/jpeg', buffer: photo }])
  await phone.page.getByRole('checkbox').first().click()
  await press(phone, '确认 (1/4)')
  await phone.page.getByRole('textbox').fill(text)
  await press(phone, '发送')
}

test('the assistant answers what stays on the phone, and the server holds nothing of it until the user moves it there', async () => {
  const system = await startSystem()
  const phone = await openHome(system)
  await giveMicrophone(phone)
  await phone.keepApp()
  await choose(phone, '智能分析模式')
  await phone.page.getByText('原始数据不会上传').waitFor()
  await goHome(phone)

  // The text, the photo and the first recording are made without network, and are shown at once.
  // The answers to them can come only after goOnline.
  await phone.goOffline()
  await writeWithPhoto(phone, '悄悄去了海边')
  await phone.page.getByRole('article').getByText('悄悄去了海边', { exact: true }).waitFor()
  await press(phone, '语音')
  await speak(phone)
  await phone.page.getByRole('button', { name: '播放录音' }).waitFor()
  await phone.goOnline()
  await phone.page.getByText(/你写下了「悄悄去了海边」/).first().waitFor()
  const heard = phone.page.getByText(/^（测试语音）/)
  await heard.waitFor()

  // This one is spoken with the network there, so a second text that was heard must join the
  // first.
  await speak(phone)
  await heard.nth(1).waitFor()

  await choose(phone, '本地存储模式')
  await goHome(phone)
  await speak(phone)
  // The third recording is made in the mode 本地存储模式. Together with the photo there are now four
  // records, the number that the button for moving them names later.
  await phone.page.getByRole('button', { name: '播放录音' }).nth(2).waitFor()

  await phone.open()
  await system.restart()
  await phone.page.getByRole('button', { name: '播放录音' }).first().waitFor()
  // One trace of each kind: the written words, the words that were heard, the last 100 bytes of
  // the photo, and RIFF, with which a WAV file begins.
  const secrets = ['悄悄去了海边', '测试语音', photo.subarray(-100), 'RIFF']
  expect(await Promise.all(secrets.map((secret) => isKept(system, secret)))).toEqual([false, false, false, false])

  await choose(phone, '云同步模式')
  await press(phone, '同步历史数据到云端 (约有4条记录)')
  // The same search now finds all four. That also shows that the four times false above was no
  // failure of the search itself.
  await expect.poll(() => Promise.all(secrets.map((secret) => isKept(system, secret)))).toEqual([true, true, true, true])
})

test('who shares a calendar learns that it is private now, and what he writes in it reaches the others when it is so no more', async () => {
  const system = await startSystem()
  const [mother, father] = ['13800000001', '13800000002']
  await shareCalendar(system, mother, father)
  const [phone, other] = [await openHome(system, { mobile: mother }), await openHome(system, { mobile: father })]
  await choose(phone, '本地存储模式')
  // The father learns of the change on his own phone and has to close the notice before he can go
  // on.
  await other.page.getByText('现在使用本地存储模式').waitFor()
  await press(other, '知道了')
  await other.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ isShared }) => isShared)
    void phone.pages.toNamed('/home/menstruation/big-event', { arguments: { current } })
  }`)
  await publish(other, '小满会翻身了')
  await other.page.getByRole('article').getByText('小满会翻身了').waitFor()

  // choose has left this phone on the page of the modes, so the way back to the cloud is a single
  // click. The father then sends what he wrote with 同步.
  await phone.page.getByRole('radio', { name: '云同步模式' }).click()
  await press(other, '同步')
  await goHome(phone)
  await phone.page.getByRole('article').getByText('小满会翻身了').waitFor()
})
