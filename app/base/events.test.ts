/*
 * Checks that an EventBus delivers after fire has returned, keeps the order, reaches listeners of
 * a base class and survives a failing one.
 */
import { expect, test, vi } from 'vitest'
import { EventBus } from './events.ts'

class Sound {
  name = 'sound'
}

class Bell extends Sound {
  override name = 'bell'
}

/**
 * A timer runs only after the queued microtasks, so the deliveries have begun by then.
 */
const settled = () => new Promise((done) => setTimeout(done))

test('events arrive later, in firing order, with subclasses, and one failing listener stops nobody', async () => {
  const bus = new EventBus()
  const heard: string[] = []
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bus.on(Sound, () => Promise.reject(new Error('deaf')))
  bus.on(Sound, ({ name }) => heard.push(name))
  bus.on(Bell, ({ name }) => heard.push(`only ${name}`))
  bus.fire(new Sound())
  bus.fire(new Bell())
  expect(heard).toEqual([])
  await settled()
  expect(heard).toEqual(['sound', 'bell', 'only bell'])
})

test('once is once, and a cancelled listener misses what is already on its way', async () => {
  const bus = new EventBus()
  const heard: string[] = []
  bus.once(Sound, () => heard.push('once'))
  const cancel = bus.on(Sound, () => heard.push('cancelled'))
  bus.fire(new Sound())
  bus.fire(new Sound())
  // Both events have already picked their listeners, but each is looked up again on delivery, so
  // neither this one nor the spent once hears more.
  cancel()
  await settled()
  expect(heard).toEqual(['once'])
})
