/*
 * Plays one recording through the controller and the local store, with the microphone's permission
 * and the recorder replaced. It is finished twice, first with a taker that rejects and then with
 * one that accepts, and the recordings still left after each try show when the draft ends.
 */
import { expect, test, vi } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { make } from '#app/kit/controller.ts'
import type { SoundHearer } from '#app/platform/sound-recorder.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { KeptRecording } from './kept-recording.ts'
import { PublishRecordVoiceController } from './publish-record-voice-controller.ts'

vi.mock('#app/features/agreements/index.ts', () => ({ askForMicrophone: async () => true }))
vi.mock('#app/platform/sound-recorder.ts', () => ({
  SoundRecorder: {
    async start({ onPiece }: SoundHearer) {
      // The only sound comes with the stop, which waits for onPiece, so the piece is written
      // before finish describes the file.
      return { fileExt: 'weba', length: 4000, level: 0, stop: async () => onPiece(new Blob(['sound'])) }
    },
  },
}))

test('a recording that its memo could not take is kept, and taken at the next try', async () => {
  vi.stubGlobal('navigator', { locks: { request: (_: string, use: () => unknown) => use() } })
  vi.stubGlobal('location', new URL('http://here'))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  const current = DbCalendarUserIndex.of({ calendarUuid: 7 })
  const page = make(PublishRecordVoiceController, { arguments: { current, argv: {} }, ready: Promise.resolve() })
  await page.onRecord()
  // finish empties the draft after the taker has succeeded, so this rejection leaves one recording
  // behind.
  await page.finish(() => Promise.reject(new Error('disk full')))
  expect(KeptRecording.left()).toHaveLength(1)
  const take = vi.fn()
  await page.finish(take)
  expect([take.mock.lastCall![0].fileExt, KeptRecording.left()]).toEqual(['weba', []])
  page.close()
})
