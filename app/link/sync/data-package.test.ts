/*
 * Feeds small zip packages, built in memory and served by a stubbed `fetch`, to `importPackage`.
 * The tests compare the stored rows and the positions from which later downloads go on, once for a
 * whole package and once for one with an entry cut short.
 */
import { zipSync } from 'fflate'
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import '#app/shell/schema.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import type { SyncBatch } from '#protocol/names.ts'
import { writeEntry } from '#protocol/package.ts'
import { importPackage } from './data-package.ts'
import { readPosition } from './positions.ts'

const batch = (table: string, last_id: number | null, ...uuids: number[]): SyncBatch => ({
  ...{ table, last_id, upload_files: null, error: null, total_number: null },
  data: uuids.map((uuid) => ({ ...DbMenstruation.of({ uuid }).toJson(), id: uuid })),
})

/**
 * Every package also holds a folder, which must not be read as an entry.
 */
const offer = (files: Record<string, Uint8Array>) =>
  vi.stubGlobal('fetch', async () => new Response(zipSync({ 'folder/': new Uint8Array(), ...files })))

const records = writeEntry([batch('DbMenstruation', 40, 1, 2), batch('DbMenstruation', 60, 3)])

beforeEach(async () => {
  await openLocalStore()
  setLoginUserId(5)
})

test('a package brings all rows, and the changes go on where it was made', async () => {
  offer({ records, empty: new Uint8Array(), comments: writeEntry([batch('DbComments', 7)]) })
  await importPackage('https://server/package')
  expect(await dbMenstruations.where().values('uuid')).toEqual([1, 2, 3])
  // The position is 40, from the table's first batch, and not 60. `DbComments` gets its 7 although
  // its batch has no rows.
  expect([await readPosition('DbMenstruation'), await readPosition('DbComments')]).toEqual([40, 7])
})

test('what a damaged package lacks is fetched with the changes', async () => {
  // Without its last 9 bytes the entry still yields its first batch, with records 1 and 2, and
  // fails before the second.
  offer({ records: records.subarray(0, -9), comments: writeEntry([batch('DbComments', 7)]) })
  await expect(importPackage('https://server/package')).rejects.toThrow('数据包已损坏')
  expect(await dbMenstruations.where().values('uuid')).toEqual([1, 2])
  // The error comes only after all entries are handled, so `DbComments` has its position.
  // `DbMenstruation` gets none, since a part of it is missing.
  expect([await readPosition('DbMenstruation'), await readPosition('DbComments')]).toEqual([undefined, 7])
})
