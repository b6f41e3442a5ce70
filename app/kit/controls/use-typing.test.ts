/*
 * Runs useTyping against a clock moved by hand, so that time passes only in advance and each
 * character comes after 100.
 */
import { beforeEach, expect, test } from 'vitest'
import { effectScope, nextTick, shallowReactive } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { useTyping } from './use-typing.ts'

let clock: ManualClock

beforeEach(() => setClock((clock = new ManualClock('2024-03-05T08:00'))))

function open(text: string, isWriting: boolean) {
  const answer = shallowReactive({ text, isWriting })
  const shown = effectScope().run(() => useTyping(() => answer.text, () => answer.isWriting))!
  // Both values change in one tick, so the watcher runs once and still sees that somebody was
  // writing; the second tick lets it run before the test goes on.
  const change = (values: Partial<typeof answer>) => nextTick(() => void Object.assign(answer, values)).then(nextTick)
  return { shown, change }
}

test('an answer is typed by what people see as characters, and on to its end when it has come whole', async () => {
  const { shown, change } = open('', true)
  await change({ text: '好👨‍👩' })
  await clock.advance(200)
  expect(shown.value).toBe('好👨‍👩')
  // Six code units are shown by now, and offset 6 lies inside the longer family, so the next step
  // swaps the whole character.
  await change({ text: '好👨‍👩‍👧呀！', isWriting: false })
  await clock.advance(100)
  expect(shown.value).toBe('好👨‍👩‍👧')
  await clock.advance(200)
  expect(shown.value).toBe('好👨‍👩‍👧呀！')
})

test('a shorter text in the end takes the place of what was typed', async () => {
  const { shown, change } = open('', true)
  await change({ text: '今天去了公园' })
  await clock.advance(600)
  await change({ text: '今天下雨', isWriting: false })
  // Offset 6 lies behind the four new letters, so no character is found there and the whole text
  // is shown.
  await clock.advance(100)
  expect(shown.value).toBe('今天下雨')
})

test('what nobody is writing just now stands there at once', async () => {
  const { shown, change } = open('你好', false)
  expect(shown.value).toBe('你好')
  await change({ text: '你好，小雨' })
  expect(shown.value).toBe('你好，小雨')
})
