/*
 * Checks that a diary and a memo wait while a file in their document is unsent, and that the wait
 * ends when a minute is over or the file has gone. One file row serves for three kinds of embed,
 * so each round must leave it unsent for the next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { writeJson } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'
import { openLocalStore } from '#app/store/local-store.ts'

afterEach(() => setClock())

test('a diary and a memo let their files go first, whatever kind they are, but wait for them a minute at most', async () => {
  const time = new ManualClock('2027-01-02T08:00')
  setClock(time)
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(2)
  await openLocalStore()
  const file = new DbFileInfo(DbFileInfoSourceType.note, { fileExt: 'jpg' })
  const address = file.getNetworkUri()
  // The same address is written in three ways: percent-encoded, plain, and inside the JSON text of
  // an attachment.
  const embeds = [{ image: encodeURIComponent(address) }, { nimbra_audio: address }, { nimbra_attach: writeJson(file.toJson()) }]
  await file.save()
  for (const insert of embeds) {
    const document = writeJson([{ insert: '外婆\n' }, { insert }])
    const diary = DbMenstruation.of({ formName: 'calendar_journal' })
    diary.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), { diary: document }))
    const memo = DbCalendarEvent.of({ eventType: ['notes'], remark: document })
    for (const row of [diary, memo]) {
      await row.save()
      expect(await row.waitsUntil()).toBeDefined()
    }
    await time.advance(61_000)
    for (const row of [diary, memo]) expect(await row.waitsUntil()).toBeUndefined()
    // The minute is over by now: without another save the last check would hold whether the file
    // had gone or not.
    await memo.save()
    file.isSync = true
    await file.save({ isSync: false })
    expect(await memo.waitsUntil()).toBeUndefined()
    // The next kind of embed needs the file unsent again.
    file.isSync = false
    await file.save({ isSync: false })
  }
})
