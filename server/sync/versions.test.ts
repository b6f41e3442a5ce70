/*
 * Runs `settle` through a table of cases: a standing row or none, a version that is sent, and the
 * version that must come out. `stood` builds rows as a phone left them or as the server has
 * changed them since, so the cases check both whose text wins and which `updated_at` it ends up
 * with.
 */
import { expect, test } from 'vitest'
import { inShort, settle } from './versions.ts'

/**
 * Both numbers must be single digits, so that the texts are equally long and sort as times:
 * `time(1, 2)` is 2024-03-05 08:09:11.000002.
 */
const time = (second: number, microsecond = 0) => `2024-03-05 08:09:1${second}.00000${microsecond}`
const wrote = (say: string, updated_at: string, more = {}) => ({ say, updated_at, ...more })
/**
 * What follows a comma in `say` is the server's addition: for 'a, answered' the `edit` is hashed
 * from 'a' alone, as the phone sent it.
 */
const stood = (say: string, editedAt: string, updatedAt = editedAt) => ({
  version: wrote(say, updatedAt),
  editedAt,
  edit: inShort(wrote(say.split(',')[0]!, editedAt)),
})

test.each([
  { case: 'a new row', standing: undefined, sent: wrote('a', time(1)), stands: wrote('a', time(1)) },
  {
    case: 'a later edit',
    standing: stood('a', time(1)),
    sent: wrote('b', time(2)),
    stands: wrote('b', time(2)),
  },
  {
    case: 'an earlier edit, made apart',
    standing: stood('b', time(2)),
    sent: wrote('c', time(1)),
    stands: wrote('b', time(2)),
  },
  {
    case: 'a repeated edit, which carries other ids',
    standing: stood('a', time(1)),
    sent: wrote('a', time(1), { id: null, local_id: 3, is_sync: false }),
    stands: wrote('a', time(1)),
  },
  {
    case: 'a later save that edits nothing, after which an edit made in between must still count',
    standing: stood('a', time(1)),
    sent: wrote('a', time(3)),
    stands: wrote('a', time(1)),
  },
  {
    case: 'a repeated edit, after the server changed the row',
    standing: stood('a, answered', time(1), time(1, 1)),
    sent: wrote('a', time(1), { attribute: '{"GptAnalyzeResults":{},"accounting_expense":[5]}' }),
    stands: wrote('a, answered', time(1, 1)),
  },
  {
    case: 'another edit with the same time, after the server changed the row',
    standing: stood('a, answered', time(1), time(1, 1)),
    sent: wrote('b', time(1)),
    stands: wrote('b', time(1, 2)),
  },
  {
    case: 'an edit by a slow clock, after the server changed the row twice',
    standing: stood('a, answered', time(1), time(1, 2)),
    sent: wrote('b', time(1, 1)),
    stands: wrote('b', time(1, 3)),
  },
  {
    case: 'two edits with the very same time',
    standing: stood('a', time(1)),
    sent: wrote('b', time(1)),
    stands: wrote('b', time(1, 1)),
  },
])('$case', ({ standing, sent, stands }) => {
  // Compares contents only: an equal copy of the standing version would pass as well.
  expect(settle(standing, sent)).toEqual(stands)
})
