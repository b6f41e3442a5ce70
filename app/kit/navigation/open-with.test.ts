/*
 * Takes openWith through three ends of a slow load, on a clock moved by hand: the code comes, the
 * user goes back first, or loading fails.
 */
import { expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { notices } from '../feedback/snackbar.ts'
import { isPageBlocked } from '../overlay/layer.ts'
import { systemBack } from './back.ts'
import { openWith } from './open-with.ts'

// With the app's files still there, a failure ends in a notice and not in a question that would
// wait for an answer.
vi.mock('#app/platform/app-files.ts', () => ({ areAppFilesGone: async () => false }))

test('what is tapped before its code is here shows that, and opens unless the user leaves or the code fails', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  const open = vi.fn(() => 'answer')
  async function tap() {
    const code = Promise.withResolvers<object>()
    const answer = openWith(() => code.promise, open)
    expect(await openWith(async () => ({}), open), 'the second of two quick taps').toBeUndefined()
    // Far enough for the waiting sign to be up, which blocks the page.
    await clock.advance(500)
    expect(isPageBlocked()).toBe(true)
    return { ...code, answer }
  }

  const late = await tap()
  late.resolve({})
  expect(await late.answer).toBe('answer')
  expect(isPageBlocked()).toBe(false)

  const left = await tap()
  await systemBack()
  expect(await left.answer).toBeUndefined()
  // Code that comes after the user has left must not open anything.
  left.resolve({})

  const failed = await tap()
  failed.reject(new Error('no network'))
  expect(await failed.answer).toBeUndefined()
  expect(notices).toHaveLength(1)
  expect(isPageBlocked()).toBe(false)
  // Three rounds, but only the first one opened.
  expect(open).toHaveBeenCalledTimes(1)
})
