/*
 * Leaves a recording unfinished, moves the clock to the next morning and runs the start that turns
 * it into a record. The stored record and its file must then keep the mode and the time with which
 * the recording began.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { KeptRecording } from './kept-recording.ts'
import { start } from './start-later.ts'

// The clock is shared, so a manual one must not outlast its test.
afterEach(() => setClock())

test("what the app's end cuts off on a private page stays on the phone, though its calendar is shared, and in its night", async () => {
  setClock(new ManualClock('2024-03-05T23:30'))
  vi.stubGlobal('navigator', { locks: { request: (_: string, use: () => unknown) => use() } })
  await openLocalStore()
  await openMirrors()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  const calendar = DbAppsCalendar.of({ uuid: 7 })
  await calendar.save()
  const recording = KeptRecording.begin(calendar, { fileExt: 'webm', storageMode: 'local' })
  // Without a written piece there would be no file, and start would remove the recording instead
  // of publishing it.
  await recording.append([new Blob(['sound'])], 1000)
  setClock(new ManualClock('2024-03-06T07:00'))
  await start()
  // The date comes from the note's createdAt, not from 07:00, when the record is made.
  const night = expect.stringContaining('2024-03-05 23:30')
  expect(await dbMenstruations.where().pick('storageMode', 'date')).toMatchObject([{ storageMode: 'local', date: night }])
  expect(await dbFileInfos.where().values('storageMode')).toEqual(['local'])
})
