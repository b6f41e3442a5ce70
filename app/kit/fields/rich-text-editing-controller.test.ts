/*
 * Checks how the controller replaces, recognises and reports tags. fieldWith turns a text with a
 * bar into one change, and show writes the outcome in the same way, so a table row reads as before
 * and after.
 */
import { expect, test } from 'vitest'
import { QnRichTextEditingController } from './rich-text-editing-controller.ts'

/** The bar stands for the cursor. */
function fieldWith(textAndCursor: string) {
  // Needs a bar in the text: without one the cursor would be -1.
  const controller = new QnRichTextEditingController()
  const cursor = textAndCursor.indexOf('|')
  controller.change({ text: textAndCursor.replace('|', ''), start: cursor, end: cursor })
  return controller
}

const show = ({ edit: { text, start } }: QnRichTextEditingController) => `${text.slice(0, start)}|${text.slice(start)}`

test.each([
  ['今天#早|', '今天#早餐 |'],
  ['#早|饭 今天', '#早餐 | 今天'],
  ['今天|很好', '今天#早餐 |很好'],
  ['#跑步 ＃早|', '#跑步 #早餐 |'],
  ['#跑步 今天很累|', '#跑步 今天很累#早餐 |'],
  ['#早|\n今天 很好', '#早餐 |\n今天 很好'],
  ['＃|#晚餐', '#早餐 |#晚餐'],
])('"%s" takes the chosen tag: "%s"', (before, after) => {
  // For "#早|饭 今天" the typed "#早" and the rest "饭" are replaced, 0 to 3, and the cursor lands at 4,
  // before the old blank.
  const controller = fieldWith(before)
  controller.insertTextSelectionTag('早餐')
  expect(show(controller)).toBe(after)
})

test.each([
  ['|#早餐 好吃', false],
  ['#|早餐 好吃', true],
  ['#早餐| 好吃', true],
  ['#早餐 |好吃', false],
  ['早餐 ＃|', true],
  ['#早|#晚', false],
])('the cursor of "%s" is in a tag: %s', (text, isInTag) => {
  expect(fieldWith(text).isTagSelection).toBe(isInTag)
})

test('listeners hear the tags with every change, and nothing right after a fresh "#"', () => {
  const controller = new QnRichTextEditingController()
  const heard: string[][] = []
  controller.tagSearchCallbacks.push((tags) => heard.push(tags))
  // The third text equals the second, so change returns early and only two calls are heard.
  for (const text of ['#跑步 #', '#跑步 #早', '#跑步 #早']) controller.text = text
  controller.dispose()
  controller.text = ''
  expect(heard).toEqual([[], ['#跑步', '#早']])
})
