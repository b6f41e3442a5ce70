/*
 * Runs one upgrade check against a mocked socket and a hand-driven clock, from the unanswered
 * first question to the repeated one that stores a version.
 */
import { expect, test, vi } from 'vitest'
import '#app/data/collections.ts'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { UserSession } from '../session/user-session.ts'
import { ResponseDataUpgrade } from '../socket/messages/data-upgrade.ts'
import { WebSocketController } from '../socket/web-socket-controller.ts'
import { readDataVersion } from './data-state.ts'
import { DataUpgrade } from './data-upgrade.ts'
import { UploadIsolateMessage } from './upload-isolate-message.ts'

test('a new phone whose question finds no answer syncs all the same, and asks again', async () => {
  const clock = new ManualClock('2024-03-05T08:00')
  setClock(clock)
  await openLocalStore()
  await openMirrors()
  UserSession.instance.set({ sessionId: 's', userId: 5, networkStatus: true })
  // The first call takes the one-time `undefined`, which `run` turns into an error; later calls
  // get version 3.
  const ask = vi.spyOn(WebSocketController.businessInstance, 'sendAsync').mockResolvedValueOnce(undefined)
  ask.mockResolvedValue(new ResponseDataUpgrade('', 3))
  const commands: string[] = []
  eventBus.on(UploadIsolateMessage, ({ type }) => commands.push(type))

  await new DataUpgrade().check()
  expect([commands, await readDataVersion()]).toEqual([['cancelStopSync'], undefined])
  // The first retry is due after exactly the shortest pause; another failure would double it to
  // 60,000.
  await clock.advance(30_000)
  // The timer starts `check` without awaiting it, so the stored version has to be polled for.
  await vi.waitFor(async () => expect(await readDataVersion()).toBe(3))
})
