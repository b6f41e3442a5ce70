/*
 * Drives the app in a browser as a user would: writing, picking photos, sending, leaving and
 * starting again. The helpers press buttons by their labels, on a phone that each test opens for
 * itself. One rule runs through the tests: nothing typed or added may get lost before it is in the
 * timeline.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { openHome, press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { atRest } from '#tests/support/at-rest.ts'
import { startSystem } from '#tests/support/system.ts'

const buffer = await readFile('app/platform/testing/beach.jpg')
const photoNamed = (name: string) => ({ name, mimeType: 'image/jpeg', buffer })

async function openBar() {
  const phone = await openHome(await startSystem())
  await press(phone, '键盘')
  return phone
}

const field = (phone: Phone) => phone.page.getByRole('textbox')
/**
 * Photos are counted by their remove buttons.
 */
const added = (phone: Phone) => phone.page.getByRole('button', { name: '移除照片' })

/** The phone's library is empty at first: the user puts photos into it. */
async function fillLibrary(phone: Phone, names: string[]) {
  await press(phone, '暂不授权')
  // The wait begins before the press, or the chooser could open unnoticed.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  await (await chooser).setFiles(names.map(photoNamed))
}

async function choose(phone: Phone, count: number, most = 4) {
  for (let index = 0; index < count; index++) await phone.page.getByRole('checkbox').nth(index).click()
  // The label holds the count, as in 确认 (2/4), so the press also proves that each click was
  // counted. The bar allows 4 photos, the page for a quick text 9.
  await press(phone, `确认 (${count}/${most})`)
}

test('a text with photos is in the timeline at once, and until then nothing of it is lost', async () => {
  const phone = await openBar()
  const offered = phone.page.getByRole('button', { name: '倒计时' })
  // A search must end as well as begin: with # alone, 倒计时 goes again. The second round shows that
  // the search starts anew.
  for (let time = 0; time < 2; time++) {
    await field(phone).fill('#dao')
    await offered.waitFor()
    await field(phone).fill('#')
    await offered.waitFor({ state: 'detached' })
  }
  await phone.page.getByRole('button', { name: '生活' }).click()
  await phone.page.keyboard.type('今天带宝宝去公园')
  await press(phone, '相册')
  await fillLibrary(phone, ['1.jpg', '2.jpg'])
  await choose(phone, 2)
  await added(phone).nth(1).waitFor()
  await press(phone, '相册')
  // The first photo is chosen a second time; the count of two further down shows that it isn't
  // added twice.
  await choose(phone, 1)

  await field(phone).click()
  await phone.page.goBack()
  await press(phone, '我的')
  await press(phone, '记录')
  expect(await field(phone).inputValue()).toBe('#生活 今天带宝宝去公园')
  await expect.poll(() => added(phone).count()).toBe(2)

  await press(phone, '发送')
  const card = phone.page.getByRole('article').first()
  // The exact match wants the sentence without its tag, which is looked for next.
  await card.getByText('今天带宝宝去公园', { exact: true }).waitFor()
  await card.getByText('生活').first().waitFor()
  await card.getByRole('button', { name: '照片 2' }).waitFor()
  await added(phone).first().waitFor({ state: 'detached' })
  expect(await field(phone).inputValue()).toBe('')
})

test('what waits for the network, and half a text, are there again after the app has ended', async () => {
  const phone = await openBar()
  await phone.keepApp()
  await phone.goOffline()
  await field(phone).click()
  await press(phone, '相册')
  await fillLibrary(phone, ['1.jpg'])
  await choose(phone, 1)
  await press(phone, '发送')
  // Sending empties the bar though there is no network: the record waits on the phone.
  await added(phone).waitFor({ state: 'detached' })

  await field(phone).fill('写了一半')
  await press(phone, '相册')
  await choose(phone, 1)
  // A photo that was removed can be chosen again.
  await added(phone).click()
  await added(phone).waitFor({ state: 'detached' })
  await press(phone, '相册')
  await choose(phone, 1)
  await added(phone).waitFor()
  await phone.open()
  // A blob address means that the picture comes from the phone's own copy.
  await phone.page.locator('article img[src^=blob]').waitFor()
  await added(phone).waitFor()
  expect(await field(phone).inputValue()).toBe('写了一半')
})

test('one writes at the first sight of the page; what is sent before the rest of the bar has come waits for it', async () => {
  const phone = await openBar()
  const { page } = phone
  const rest = Promise.withResolvers<void>()
  // The bar's buttons live in this chunk, which is held back until `rest` is resolved, so the
  // typing below happens without them.
  await page.route(/additions-.*js$/, (route) => rest.promise.then(() => route.continue()))
  await page.reload()
  await field(phone).click()
  await page.keyboard.type('小满会笑了')
  await atRest(page)
  await page.reload()
  await field(phone).click()
  await page.keyboard.press('End')
  await page.keyboard.type('，还会翻身')
  await page.keyboard.press('Enter')
  // Enter was pressed before the chunk came; only now can the record be written.
  rest.resolve()
  await page.getByRole('article').getByText('小满会笑了，还会翻身', { exact: true }).waitFor()
})

test('a quick text and its photos outlive the app until they are published', async () => {
  const phone = await openHome(await startSystem())
  const openField = async () => {
    await phone.page.getByRole('button', { name: '我的' }).waitFor()
    // `void` keeps evaluate from waiting for whatever toNamed returns.
    await phone.page.evaluate(`void phone.pages.toNamed('/create-record')`)
    const text = phone.page.getByLabel('这一刻的想法')
    await text.waitFor()
    return text
  }
  await (await openField()).fill('小满会自己穿鞋了')
  await press(phone, '相册')
  await fillLibrary(phone, ['1.jpg'])
  await choose(phone, 1, 9)
  await added(phone).waitFor()
  await phone.open()
  expect(await (await openField()).inputValue()).toBe('小满会自己穿鞋了')
  await added(phone).waitFor()
  await press(phone, '发布')
  const card = phone.page.getByRole('article').first()
  await card.getByText('小满会自己穿鞋了', { exact: true }).waitFor()
  await card.getByRole('button', { name: '照片 1' }).waitFor()
  await phone.open()
  // Published text must not come back as a draft.
  expect(await (await openField()).inputValue()).toBe('')
})
