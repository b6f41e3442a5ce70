/*
 * Plays through damage to a local database and its repair. A faked server delivers two records,
 * one is then removed and the other altered, and the file is rescued into a second one. The next
 * download has to restore both, while records made only on this device stay due for upload.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import '#app/shell/schema.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { NodeEngine } from '#app/store/node-engine.ts'
import { rescue } from '#app/store/rescue.ts'
import { downloadChanges } from './download.ts'
import { dueRows } from './due-rows.ts'
import { ofLoginUser } from './own-rows.ts'

const calendar = 77

const record = (uuid: number, values: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ uuid, calendarUuid: calendar, formName: 'growth', ...values })

const whole = '{"growth":{"height":70}}'

/**
 * The second spread wins over the first, so record 1 carries the server's id 1001 and its time of
 * change.
 */
const fromServer = (uuid: number) => ({
  ...record(uuid, { dataString: whole }).toJson(),
  ...{ id: uuid + 1000, updated_at: '2024-03-05 08:09:10.000000' },
})

test('after damage the server sends everything once more, and what it has not got still goes up', async () => {
  const asked = vi.spyOn(UserProvider.instance, 'syncIncrementalDb').mockImplementation(async (_, positions) => {
    // A position of `null` asks for the table from its start; only then does the fake send its
    // records.
    const isNew = positions.DbMenstruation === null
    const batch = { table: 'DbMenstruation', data: isNew ? [fromServer(1), fromServer(2)] : [], last_id: 2, error: null }
    return { shouldBindWithResponse: async (read: (payload: object) => unknown) => read({ items: [batch] }) } as never
  })
  const folder = mkdtempSync(join(tmpdir(), 'damage-'))
  const { local } = await openLocalStore(join(folder, 'damaged'))
  UserSession.instance.set({ sessionId: 's', userId: 5, networkStatus: true, boostrupComplated: true })
  await DbCalendarUserIndex.of({ userId: 5, calendarUuid: calendar, isSync: true }).save({ isSync: false })
  await downloadChanges()
  await record(3).save()
  await cacheSet('setting', 'kept')
  // Record 3 was never synced, so the filter finds just 1 and 2.
  const [lost, cut] = await dbMenstruations.where({ isSync: true }).sort('uuid').find()
  await dbMenstruations.remove([lost!.localId])
  await Object.assign(cut!, { dataString: '{}' }).save({ isSync: false })
  local.close()

  await rescue(new NodeEngine(join(folder, 'damaged')), new NodeEngine(join(folder, 'rescued')))
  await openLocalStore(join(folder, 'rescued'))
  await record(4).save()
  await downloadChanges()
  // One download came before the damage and one after it. The second brings rows only because the
  // rescue left out the stored position, which makes it `null` again.
  expect(asked).toHaveBeenCalledTimes(2)
  // Record 2 was still in the file, but the rescue set its time back by a microsecond, as from
  // 08:09:10.000000 to 08:09:09.999999, so the server's version replaces it. Records 3 and 4 never
  // had a text.
  expect(await dbMenstruations.where().sort('uuid').values('dataString')).toEqual([whole, whole, '', ''])
  expect((await dueRows('DbMenstruation', await ofLoginUser())).map(({ json }) => json.uuid)).toEqual([3, 4])
  // Of the cache, only the keys for positions and arrival are left out; other entries survive.
  expect(await cacheGet('setting')).toBe('kept')
})
