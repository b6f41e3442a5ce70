/*
 * Checks `modeOfEdited` with one row for each case: an unsent entry keeps its mode when the
 * calendar's is less private, otherwise the calendar's mode is taken.
 */
import { expect, test } from 'vitest'
import { modeOfEdited } from './storage-mode.ts'

test.each([
  ['a new entry', 'cloud', false, 'smart', 'smart'],
  ['what others know', 'cloud', true, 'local', 'local'],
  ['a secret', 'local', false, 'cloud', 'local'],
  ['a secret, though the assistant may read new ones', 'local', false, 'smart', 'local'],
  ['what the server has, whatever its mode', 'smart', true, 'cloud', 'cloud'],
] as const)('%s (%s) is kept as it must be when its calendar changes', (_, storageMode, isSync, ofCalendar, expected) => {
  expect(modeOfEdited({ storageMode, isSync }, ofCalendar)).toBe(expected)
})
