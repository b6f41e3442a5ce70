/*
 * A written page has words and a look, and both must survive a kill, reach another device and
 * merge when they are changed separately. The phone writes the page through the samples route, and
 * the tablet sees it as a card. The look is read from the computed style of the words on that
 * card, so what is compared is what is drawn, not what is stored.
 */
import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

const words = '春分那天，我们去了江边'

/** Elsewhere the editor opens on records alone. */
async function openSamples(phone: Phone) {
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await phone.page.evaluate('void phone.pages.toNamed("/samples")')
  await press(phone, 'PhotoText')
}

const field = (phone: Phone) => phone.page.getByRole('textbox', { name: '内容' })
const card = (phone: Phone, text: string) => phone.page.getByRole('article').filter({ hasText: text }).last()

async function addPhoto(phone: Phone) {
  await press(phone, '添加')
  await press(phone, '图库')
  await press(phone, '暂不授权')
  // Waiting for the file chooser starts before the press that opens it. Begun afterwards, it could
  // miss the event and hang.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  await (await chooser).setFiles('app/platform/testing/beach.jpg')
  await phone.page.getByRole('checkbox').first().click()
  await press(phone, '确认 (1/50)')
  await phone.page.getByRole('button', { name: '移除照片 1' }).waitFor()
}

/** The choice is stored when it is closed, and so is all that was written before. */
async function chooseCards(phone: Phone) {
  await press(phone, '选择展示方式')
  await phone.page.getByRole('radio', { name: '卡片' }).click()
  await press(phone, '选好啦')
  await phone.page.getByRole('radiogroup').waitFor({ state: 'detached' })
}

/**
 * The change is handed over as a function because it can run only after the editor is open. The
 * final wait makes sure that the editor has closed before the caller looks at the card.
 */
async function rewrite(phone: Phone, change: () => Promise<unknown>) {
  await press(phone, '修改我说的话')
  await field(phone).click()
  await change()
  await press(phone, '完成')
  await field(phone).waitFor({ state: 'detached' })
}

/** The colour of the words, which the answer quotes, and whether their own font is there. */
const lookOf = (phone: Phone, text: string) =>
  card(phone, text)
    .getByText(text, { exact: true })
    .evaluate((element) => {
      const { color, fontFamily } = getComputedStyle(element)
      // The first family in the list is the one chosen for the page; the others are fallbacks.
      const own = fontFamily.split(',')[0]!
      // A font name in the style alone proves little, as the browser may draw a fallback. Only a
      // loaded face of that family counts.
      return { color, isOwn: [...document.fonts].some(({ family, status }) => family === own && status === 'loaded') }
    })

/**
 * The look expected on both devices: the chosen red, and the chosen font really loaded.
 */
const red = { color: 'rgb(244, 67, 54)', isOwn: true }

test('a page in red serif survives a kill and looks the same elsewhere; its look and its words are changed apart', async () => {
  const system = await startSystem()
  const [phone, tablet] = [await openHome(system, { alone: true }), await openHome(system)]
  await openSamples(phone)
  await press(phone, '写一页')
  await field(phone).fill(words)
  await press(phone, '字体')
  await press(phone, '思源宋体')
  await phone.page.getByRole('button', { name: '思源宋体', pressed: true }).waitFor()
  await press(phone, '文字颜色')
  await phone.page.getByRole('radio', { name: '红色', exact: true }).click()
  await addPhoto(phone)
  // The editor is left without its own finish button, so what comes back after the kill is an
  // unfinished draft.
  await phone.page.goBack()
  await chooseCards(phone)

  await phone.kill()
  await phone.open()
  await openSamples(phone)
  await press(phone, '写一页')
  // Words and photo are checked before the draft is finished, so they can only come from the
  // phone's own storage.
  await expect.poll(() => field(phone).inputValue()).toBe(words)
  await phone.page.getByRole('button', { name: '移除照片 1' }).waitFor()
  for (const name of ['关闭', '取消', '完成']) await press(phone, name)
  for (const each of [phone, tablet]) {
    await card(each, words).getByRole('button', { name: '照片 1' }).waitFor()
    await expect.poll(() => lookOf(each, words)).toEqual(red)
  }

  // From here the two devices part: the phone goes offline and changes only the words, while the
  // tablet clears only the look.
  await openSamples(tablet)
  await phone.keepApp()
  await phone.goOffline()
  await rewrite(phone, () => field(phone).fill('后来还去了外婆家'))
  await rewrite(tablet, () => press(tablet, '清除格式'))
  // The phone is still offline, so the tablet shows the old words in black. Waiting for this makes
  // sure that its change is done before the phone returns.
  await expect.poll(() => lookOf(tablet, words)).toMatchObject({ color: 'rgb(0, 0, 0)' })
  await phone.goOnline()
  // Both changes must stand: the phone's new words, and the tablet's plain look with black and no
  // font of its own. If one whole page replaced the other, either the old words or the red would
  // come back.
  for (const each of [phone, tablet])
    await expect.poll(() => lookOf(each, '后来还去了外婆家')).toEqual({ color: 'rgb(0, 0, 0)', isOwn: false })
})
