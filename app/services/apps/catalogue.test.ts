/*
 * Checks how packaged and later record types get into the store: a missing one is added, a known
 * one is replaced only by a later updated_at.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DbApps, getApp } from '#app/data/apps/db-apps.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { appSyncToDb, initApps } from './catalogue.ts'

const entry = (name: string, updated_at?: string) => ({ id: 5, name, form_name: 'height', sort: 0, is_cate: 0, updated_at })

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})
afterEach(() => vi.unstubAllGlobals())

test('the first start has the record types that come with the app; older ones never replace newer ones', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ apps: [entry('身高', '2024-01-02')] }))
  await initApps()
  const app = getApp(5)
  expect(app?.name).toBe('身高')
  // Only the first is newer than what is stored by then; a missing time counts as older than any.
  for (const json of [entry('更新', '2024-02-01'), entry('旧的', '2024-01-03'), entry('没有时间')])
    await appSyncToDb([DbApps.fromJson(json)])
  // The object that was handed out earlier takes on the new name itself.
  expect(getApp(5)).toBe(app)
  expect(app?.name).toBe('更新')
})
