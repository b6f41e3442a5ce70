/*
 * Drives the editor in a real browser page, because composing, the clipboard and presses on the
 * page go through the browser's own events. A test writes a document and a selection through the
 * opened module, acts with keyboard or finger, and reads both back. Offsets count a letter, an
 * embed and a line break as one each, so the expected cursor can be worked out from the
 * operations.
 */
import { expect, test } from 'vitest'
import type { Operation } from '#app/data/document/document.ts'
import { openModule } from '#tests/support/modules.ts'

const recording = { insert: { nimbra_audio: 'https://family.example/7-1.m4a?duration=3000' }, attributes: { width: 120 } }
const picture = { insert: { image: '/assets/app/icon.svg' } }
const title = { insert: '\n', attributes: { header: 1 } }
const bold = { attributes: { bold: true } }

/**
 * Composing goes through a DevTools session, as the page's keyboard has no call for the unfinished
 * steps of an input method. `suggest` leaves the word open, `compose` also finishes it.
 */
async function openDocument() {
  const { phone, module } = await openModule<typeof import('./testing/open-document.ts')>('/app/kit/document/testing/open-document.ts')
  const keyboard = await phone.page.context().newCDPSession(phone.page)
  const suggest = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  /** What an input method shows while it composes; the last one is taken. */
  async function compose(...steps: string[]) {
    for (const text of steps) await suggest(text)
    // This ends the composition: the text takes the place of the last suggestion and isn't added
    // to it.
    await keyboard.send('Input.insertText', { text: steps.at(-1)! })
  }
  return { page: phone.page, module, suggest, compose }
}

test('words composed behind a recording that was touched, and over it, stand in order, and undo brings it back', async () => {
  const { page, module, compose } = await openDocument()
  // Two letters and the recording make 3, so the cursor stands right behind the recording, before
  // the title's line break.
  await module.write([{ insert: '外婆' }, recording, title], { start: 3, end: 3 })
  await page.getByText('00:03').tap()
  await compose('n', 'ni', '你')
  await compose('h', 'ha', 'hao', '好')
  const written = [{ insert: '外婆' }, recording, { insert: '你好' }, title]
  expect(await module.read()).toEqual({ document: written, selection: { start: 5, end: 5 } })

  // From 1 to 4 the selection holds 婆, the recording and 你. One letter replaces all three, which
  // leaves 外婆好 and the cursor at 2.
  await module.write(written, { start: 1, end: 4 })
  await compose('p', 'po', '婆')
  expect(await module.read()).toEqual({ document: [{ insert: '外婆好' }, title], selection: { start: 2, end: 2 } })
  await module.undoAll()
  // Undo has to bring back the selection as well as the recording, and stop at what was written
  // last.
  expect(await module.read()).toEqual({ document: written, selection: { start: 1, end: 4 } })
})

test('composed words take the place of what is selected, with its formats', async () => {
  const { module, compose } = await openDocument()
  // Each row has the document before, the start and end of the selection, and the document after.
  // In the fifth, 0 to 4 reaches over a line break, so two lines become one, which keeps the plain
  // format of the first and not the header of the second. In the last two rows that select bold
  // text, the new letter is bold, too.
  const cases: [Operation[], number, number, Operation[]][] = [
    [[picture, title], 1, 1, [picture, { insert: '你' }, title]],
    [[recording, title], 0, 0, [{ insert: '你' }, recording, title]],
    [[recording, recording, title], 1, 1, [recording, { insert: '你' }, recording, title]],
    [[recording, title], 0, 1, [{ insert: '你' }, title]],
    [[{ insert: '一' }, recording, { insert: '\n' }, recording, title], 0, 4, [{ insert: '你\n' }]],
    [[{ insert: '外婆' }, { insert: '家', ...bold }, title], 2, 3, [{ insert: '外婆' }, { insert: '你', ...bold }, title]],
    [[{ insert: '外婆家', ...bold }, recording, title], 1, 4, [{ insert: '外你', ...bold }, title]],
    [[{ insert: { unheard_of: 1 } }, title], 1, 1, [{ insert: { unheard_of: 1 } }, { insert: '你' }, title]],
  ]
  for (const [before, start, end, after] of cases) {
    await module.write(before, { start, end })
    await compose('n', 'ni', '你')
    // One letter is taken whatever was selected, so the cursor stands at the start plus one.
    expect(await module.read()).toEqual({ document: after, selection: { start: start + 1, end: start + 1 } })
  }
})

test('the cursor stands behind several lines that a keyboard gives at once', async () => {
  const { page, module } = await openDocument()
  await module.write([{ insert: '早饭晚饭\n' }], { start: 2, end: 2 })
  await page.keyboard.insertText('粥\n午饭面\n')
  // The six places of the new text, two line breaks among them, move the cursor from 2 to 8, to
  // the start of the line that 晚饭 now has for itself.
  expect(await module.read()).toEqual({ document: [{ insert: '早饭粥\n午饭面\n晚饭\n' }], selection: { start: 8, end: 8 } })
})

test('what others write around a word that is being composed comes when the word is there', async () => {
  const { module, suggest, compose } = await openDocument()
  await module.write([{ insert: '爸爸\n妈妈\n' }], { start: 4, end: 4 })
  await suggest('n')
  await suggest('ni')
  // This arrives while "ni" is still open. Changing the page now would tear the word, so the
  // composition has to go on to 你好 undisturbed.
  await module.hear([{ insert: '爸爸\n今天\n妈妈在\n外婆\n' }])
  await compose('nih', '你好')
  // The new line 今天 moves the cursor's place from 4 to 7, and the two composed letters bring it to
  // 9.
  const joined = { document: [{ insert: '爸爸\n今天\n妈你好妈在\n外婆\n' }], selection: { start: 9, end: 9 } }
  // Asked repeatedly, because the editor tells of a composed word only a little after the
  // composition has ended.
  await expect.poll(() => module.read()).toEqual(joined)
})

test('Enter and Backspace go on with a list and leave it; a press on a box ticks its item', async () => {
  const { page, module } = await openDocument()
  const list = (list: string) => ({ insert: '\n', attributes: { list } })
  await module.write([{ insert: '水壶' }, list('checked')], { start: 2, end: 2 })
  await page.keyboard.press('Enter')
  await page.keyboard.insertText('毯子')
  await page.keyboard.press('Enter')
  // The second Enter meets an empty item, so it ends the list, and 出发 becomes a plain line.
  await page.keyboard.press('Enter')
  await page.keyboard.insertText('出发')
  // Finds exactly one item only if Enter after a ticked item began an unticked one.
  await page.locator('.unchecked').click({ position: { x: 5, y: 10 } })
  // Both items are ticked by now, so the first is 水壶, which loses its tick.
  await page.locator('.checked').first().click({ position: { x: 5, y: 10 } })
  const items = [{ insert: '水壶' }, list('unchecked'), { insert: '毯子' }, list('checked')]
  expect((await module.read()).document).toEqual([...items, { insert: '出发\n' }])
})

test('what is copied comes back with formats and embeds; text from elsewhere keeps its lines, and no link leads into the app', async () => {
  const { page, module } = await openDocument()
  const link = { insert: '点我', attributes: { link: 'javascript:alert(1)' } }
  const line = [{ insert: '外婆', ...bold }, recording, link]
  // Two letters, the recording and two letters make 5: everything but the line break, so the copy
  // is pasted into the same line.
  await module.write([...line, title], { start: 0, end: 5 })
  await page.keyboard.press('ControlOrMeta+c')
  // Leaves the selection at its end; otherwise the paste would replace what was copied.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ControlOrMeta+v')
  expect((await module.read()).document).toEqual([...line, ...line, title])
  // The document keeps the link's format, but the page makes no anchor element of it.
  expect(await page.locator('a').count()).toBe(0)

  await module.write([{ insert: '\n' }], { start: 0, end: 0 })
  await module.paste('一\n\n二')
  await module.paste('三\n四', '<p>三<br>四</p>')
  // The second paste goes on behind 二, so 三 joins that line and only the break inside the paste
  // begins a new one.
  expect((await module.read()).document).toEqual([{ insert: '一\n\n二三\n四\n' }])
})
