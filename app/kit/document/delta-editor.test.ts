/*
 * Checks the editor without a view: its methods change the state directly, and document, text,
 * selection and formats are read from it. The later tests join what several people write, first
 * through update on one editor, then through SharedText, whose joinedWith gives the version to
 * store and whose hear takes in the stored one. Expected places count a letter, an embed and a
 * line break as one each.
 */
import { expect, test } from 'vitest'
import type { Operation } from '#app/data/document/document.ts'
import { DeltaEditor } from './delta-editor.ts'
import { SharedText } from './shared-text.ts'

const recording = { nimbra_audio: 'https://family.example/upload/audio/7-1.m4a?duration=3000' }

/**
 * Holds a format and an embed with made-up names next to known ones, so a loss of unknown content
 * on the way through the page would show.
 */
const entry: Operation[] = [
  { insert: '第一天', attributes: { bold: true, 'from-elsewhere': { level: 2 } } },
  { insert: '\n', attributes: { header: 1 } },
  { insert: recording, attributes: { width: 120 } },
  { insert: '\n买菜\n' },
  { insert: { unheard_of: [1, 2] } },
  { insert: '\n', attributes: { list: 'bullet', indent: 1 } },
]

test('a document is given back as it came, whatever is in it', () => {
  expect(new DeltaEditor(entry).document).toEqual(entry)
  // A page needs at least one line, so an empty document comes back as a single line break.
  expect(new DeltaEditor([]).document).toEqual([{ insert: '\n' }])
})

test('letters, embeds and line breaks count as one each', () => {
  const editor = new DeltaEditor(entry)
  expect(editor.length).toBe(11)
  expect(editor.lineAt(4)).toEqual({ start: 4, end: 6 })
  editor.select({ start: 4, end: 8 })
  expect(editor.selection).toEqual({ start: 4, end: 8 })
  expect(editor.slice(editor.selection)).toEqual([entry[2], { insert: '\n买菜' }])
})

test('what replaces a paragraph can be undone in one step', () => {
  const editor = new DeltaEditor(entry)
  // Takes out 买菜 with its line break, 6 to 9, and puts in five places, so the cursor comes to 6 +
  // 5 = 11.
  editor.replace({ start: 6, end: 9 }, [{ insert: '去了' }, { insert: '菜场', attributes: { italic: true } }, { insert: '\n' }])
  expect(editor.text).toBe('第一天\n\uFFFC\n去了菜场\n\uFFFC')
  expect(editor.selection).toEqual({ start: 11, end: 11 })
  editor.undo()
  expect(editor.document).toEqual(entry)
  // Replacing may take several steps on the page, but they share one transaction, so a single undo
  // empties the history.
  expect([editor.canUndo, editor.canRedo]).toEqual([false, true])
})

test('a picture that is put into a title leaves it one, and a plain line follows', () => {
  const [picture, title] = [{ insert: { image: 'photo.jpg' } }, { insert: '\n', attributes: { header: 1 } }]
  const editor = new DeltaEditor([{ insert: '公园' }, title])
  editor.select({ start: 2, end: 2 })
  // The first round breaks the title behind its picture and leaves the cursor at 4 in a plain
  // line; the second therefore adds its picture there, without a header, and ends at 6.
  for (const _ of '一二') editor.insert([picture, { insert: '\n' }])
  expect(editor.document).toEqual([{ insert: '公园' }, picture, title, picture, { insert: '\n\n' }])
  expect(editor.selection).toEqual({ start: 6, end: 6 })
})

test('formats are those that everything selected has', () => {
  const editor = new DeltaEditor([{ insert: '早饭' }, { insert: '午饭', attributes: { italic: true } }, { insert: '\n晚饭\n' }])
  // From 1 to 6 covers 饭午饭, the line break and 晚. Text formats touch just these letters, line
  // formats both lines whole.
  editor.select({ start: 1, end: 6 })
  editor.format('bold', true)
  editor.format('list', 'ordered')
  // Italic is missing, because only 午饭 has it.
  expect(editor.formats).toEqual({ bold: true, list: 'ordered' })
  // A line is either a list item or a header here: setting the header takes the list away.
  editor.format('header', 2)
  expect(editor.document).toEqual([
    { insert: '早' },
    { insert: '饭', attributes: { bold: true } },
    { insert: '午饭', attributes: { italic: true, bold: true } },
    { insert: '\n', attributes: { header: 2 } },
    { insert: '晚', attributes: { bold: true } },
    { insert: '饭' },
    { insert: '\n', attributes: { header: 2 } },
  ])
  editor.format('bold', false)
  expect(editor.formats).toEqual({ header: 2 })
  editor.clearFormats()
  expect(editor.formats).toEqual({})
})

test('what others wrote moves the cursor along with its words, and undo takes back only what was written here', () => {
  const editor = new DeltaEditor([{ insert: '爸爸\n妈妈\n' }])
  editor.select({ start: 5, end: 5 })
  editor.insert([{ insert: '：晴' }])
  editor.update([{ insert: '今天\n爸爸\n妈妈：晴\n外婆\n' }])
  // The insertion moved the cursor from 5 to 7, and the line 今天 before it adds 3.
  expect(editor.selection).toEqual({ start: 10, end: 10 })
  // The update stays out of the history, so undo passes over it and removes ：晴 from where it
  // stands now.
  editor.undo()
  expect(editor.text).toBe('今天\n爸爸\n妈妈\n外婆')
})

test('two who go on with the same line keep their sentences whole', () => {
  let stored: Operation[] = [{ insert: '晴。\n' }]
  const [hers, his] = [new SharedText({ isOpen: true }), new SharedText({ isOpen: true })]
  for (const text of [hers, his]) {
    text.hear(stored)
    text.editor.select({ start: 2, end: 2 })
  }
  for (const [one, other] of [['我们去', '早上'], ['了河边', '下过'], ['。', '雨。']] as const) {
    // Both write before either hears of the other, so the two insertions start from the same
    // stored text in every round.
    hers.editor.insert([{ insert: one }])
    his.editor.insert([{ insert: other }])
    for (const text of [hers, his]) {
      // The second to join gets a version that already has the first one's words, and both hear
      // each result before the next is made.
      stored = text.joinedWith(stored)
      for (const each of [hers, his]) each.hear(stored)
    }
  }
  expect([hers, his].map(({ editor }) => editor.text)).toEqual(Array(2).fill('晴。我们去了河边。\n早上下过雨。'))
})

// In both rows the line begun here is the start of the stored one. A single letter is too little
// to count as the same sentence and stays on a line of its own; nine letters are taken for it and
// merge into the longer line.
test.each([
  ['小', '小雨停了', '小雨停了\n小'],
  ['小满自己爬上了滑梯', '小满自己爬上了滑梯，笑了', '小满自己爬上了滑梯，笑了'],
])('a letter stays beside a longer line that begins with it, a sentence stands once: %s', (begun, line, joined) => {
  const text = new SharedText({ isOpen: true })
  text.hear([{ insert: '晴。\n' }])
  text.editor.select({ start: 2, end: 2 })
  text.editor.insert([{ insert: `\n${begun}` }])
  expect(text.joinedWith([{ insert: `晴。\n${line}\n` }])).toEqual([{ insert: `晴。\n${joined}\n` }])
})
