/*
 * Checks how objects cross between threads: the type registry, packing by registered name, and the
 * messages that a worker sends to the main thread. One small task class serves all the tests and
 * leaves its traces in a shared list. Both sides of the crossing run in this one thread, with
 * structuredClone in place of a real message channel.
 */
import { expect, test } from 'vitest'
import { ServerEvent, ServerEventType } from '#app/data/app-events/server-event.ts'
import { eventBus } from './events.ts'
import { toText, type JsonMap } from './json.ts'
import { pack, unpack } from './packing.ts'
import { BaseThreadStaticMethod } from './task.ts'
import { enterWorker, fireOnMain, hearThread, runOnMain, type ThreadMessage } from './thread.ts'
import { find, readerNamed, registerType, typeNamed } from './types.ts'

const greeted: string[] = []

class Greeting extends BaseThreadStaticMethod {
  /**
   * Needs its own name: the inherited one is already registered for the base class.
   */
  static override readonly typeName = 'Greeting'
  to = ''

  override toJson() {
    return { ...super.toJson(), to: this.to }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.to = toText(json.to) ?? ''
  }

  override async run() {
    greeted.push(this.to)
  }
}

registerType(Greeting, ['greeting_context'])

const greeting = Object.assign(new Greeting(), { to: '小明', isInitDatabase: true })

test('an object crosses by its registered name, a plain value as it is', () => {
  // structuredClone drops the prototype, as posting a message does, so the copy is a Greeting only
  // because unpack rebuilds it.
  const copy = unpack(structuredClone(pack(greeting)))
  expect(copy).toBeInstanceOf(Greeting)
  expect(copy).toEqual(greeting)
  expect([unpack(pack([1, null])), unpack(pack(undefined))]).toEqual([[1, null], undefined])
  expect(() => pack(new (class {})())).toThrow('registered')
  expect(() => unpack({ name: 'Unknown', json: '{}' })).toThrow('Unknown')
})

test('an alias is read but names no type', () => {
  expect(readerNamed('greeting_context')!({ to: '小红' })).toBeInstanceOf(Greeting)
  expect(typeNamed('greeting_context')).toBeUndefined()
})

test('a typed object is found under its name, another key or in the map itself', () => {
  expect(find({ Greeting: { to: 'a' } }, Greeting)).toMatchObject({ to: 'a' })
  expect(find({ other: { to: 'b' } }, Greeting, { key: 'other' })).toMatchObject({ to: 'b' })
  // The map has no key named Greeting, and without isRootRead it is not itself taken for the
  // object.
  expect(find({ to: 'c' }, Greeting)).toBeUndefined()
  expect(find({ to: 'c' }, Greeting, { isRootRead: true })).toMatchObject({ to: 'c' })
})

test('a worker fires events and runs tasks on the main thread', async () => {
  const sent: ThreadMessage[] = []
  // The port stays set in the module afterwards, so a later test in this file would still count as
  // a worker.
  enterWorker('test', { postMessage: (message) => sent.push(structuredClone(message)) })
  fireOnMain(new ServerEvent(ServerEventType.newUnreadMessageCount, 3))
  runOnMain(greeting)

  // Listens before the messages are heard; an event fired earlier would be missed.
  const heard = new Promise((hear) => eventBus.once(ServerEvent, hear))
  expect(sent.map((message) => hearThread(message))).toEqual([true, true])
  expect(await heard).toEqual(new ServerEvent('new_unread_message_count', 3))
  // hearThread doesn't wait for the task, but this run has no await before its push, so the name
  // is already there.
  expect(greeted).toEqual(['小明'])
})
