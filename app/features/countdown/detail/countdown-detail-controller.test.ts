/*
 * Checks that the detail page holds on to its card, not to its index, when an earlier one is
 * deleted.
 */
import { expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { make } from '#app/kit/controller.ts'
import { setObserve } from '#app/store/row.ts'
import { CountdownDetailController } from './countdown-detail-controller.ts'

// Hoisted, so that it is there before the imports are evaluated.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
setObserve(shallowReactive)

test('a card stays in front while others delete the one before it', () => {
  const events = ['外婆的生日', '去海边', '期末考试'].map((title) => DbCalendarEvent.of({ title }))
  const page = make(CountdownDetailController, { arguments: { argv: { events, index: 1 } } })
  // Among those left, the card's index is 0 instead of 1.
  events[0]!.isDelete = true
  expect(page.card.event.title).toBe('去海边')
  page.close()
})
