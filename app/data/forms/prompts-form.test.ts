/*
 * Sends a text through one range field and compares what is stored, which fault is told and what
 * is shown. Equal times are refused, since the start must be strictly earlier.
 */
import { expect, test, vi } from 'vitest'
import { newPromptsFormFromJson } from './record-form.ts'

test.each([
  ['08:00-09:30', '08:00 - 09:30', undefined, '08:00 - 09:30 (1 小时 30 分钟)'],
  ['10:00 - 10:00', '', '开始时间不能大于结束时间', '10:00 - 10:00 (0 分钟)'],
  ['08:00', '', undefined, ''],
])('the range "%s" is stored as "%s", refused with %s and shown as "%s"', (text, stored, fault, shown) => {
  const range = newPromptsFormFromJson({ form_text_type: 'time_start_and_end' })
  const tell = vi.fn()
  range.setValue(text)
  range.verifyInput(tell)
  // The display formats the text it is given, not the field's state, so a refused range still
  // shows its 0 minutes.
  expect([range.getValue(), tell.mock.lastCall?.[0], range.getDisplayFormatValue(text)]).toEqual([stored, fault, shown])
})
