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
