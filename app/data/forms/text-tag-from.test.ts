/*
 * Checks that picked tags join the typed ones without repeats, and that a text of mere separators
 * counts as empty.
 */
import { expect, test } from 'vitest'
import { TextTagFrom } from './text-tag-from.ts'

test.each([
  ['', ['米粉'], '米粉,'],
  ['蛋黄', ['蛋'], '蛋黄,蛋,'],
  ['蛋黄, 蛋', ['蛋', '梨', '虾'], '蛋黄,蛋,梨,虾,'],
])('%j and %j are %j', (typed, picked, text) => {
  const form = new TextTagFrom()
  form.textEditingController.text = typed
  form.addTags(picked)
  expect(form.textEditingController.text).toBe(text)
})

test('what is left after the last tag was taken out is no entry', () => {
  const form = new TextTagFrom({ form_text_type: 'text_tag', is_required: 1 })
  form.setValue('蛋黄,梨,')
  expect([form.getDisplayFormatValue('蛋黄,梨,'), form.isVerify()]).toEqual(['蛋黄、梨', true])
  // Both pieces around the comma trim to nothing, so no tag is left for the required field.
  form.setValue(', ')
  expect(form.isVerify()).toBe(false)
})
