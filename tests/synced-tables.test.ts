/*
 * Saves one row in each synced table of a simulated phone, uploads them, and expects none to be
 * left unsent or marked as failed. The server's core runs in the same process on an in-memory
 * database, and the mocked `syncDb` hands it the batches directly. Log-in reads its code from the
 * collected log lines, so the core must be created with that `log` before `openPhone` runs.
 */
import { expect, test, vi } from 'vitest'
import '#app/shell/schema.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import type { GlobalDecoder } from '#app/link/http/global-decoder.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { uploadDue } from '#app/link/sync/upload.ts'
import { allCollections, collectionNamed } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { paths } from '#protocol/names.ts'
import { Core } from '#server/core.ts'
import { realWorld } from '#server/world.ts'

/** The server alone writes messages; files and users have requests of their own. */
const otherRoads = ['DbFileInfo', 'DbMessages', 'DbUser']

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

/** Logs in a phone whose uploads reach the server without a network. */
async function openPhone(core: Core, lines: string[]) {
  const device = core.register('phone', 'key')
  const phone = '13800000001'
  await core.call(paths.sendSms, { phone }, { device })
  // The code is the last four characters of the newest log line: "sms 13800000001 4821" gives
  // "4821". Anything logged in between would break the log-in.
  const { payload } = await core.call(paths.smsLogin, { phone, sms_code: lines.at(-1)!.slice(-4) }, { device })
  const { session_id: sessionId, app_user_info: user, default_calendar: membership } = payload as Json
  vi.spyOn(UserProvider.instance, 'syncDb').mockImplementation(async (batches) => {
    const reply = await core.call(paths.sync, { data: JSON.stringify(batches) }, { device, sessionId })
    return { shouldBindWithResponse: async (read: (json: Json) => unknown) => read(reply.payload as Json) } as GlobalDecoder
  })
  UserSession.instance.set({ sessionId, userId: user.user_id })
  return membership
}

test('whatever phones store for others is sent, and the server takes it', async () => {
  const lines: string[] = []
  const core = new Core({ database: ':memory:', world: { ...realWorld, log: (line) => void lines.push(line) } })
  await openLocalStore()
  const { user_id, calendar, ...membership } = await openPhone(core, lines)
  // Tables are found by inheritance, so a new synced one is tested without being named here.
  const tables = [...allCollections().values()].filter(({ type }) => type.prototype instanceof SyncDbInterface)
  const sent = tables.map(({ name }) => name).filter((name) => !otherRoads.includes(name))
  const home = { user_id, calendar_uuid: calendar.uuid, uuid: 7, name: 'new', form_name: 'growth' }
  const rows = sent.map((name) => {
    const known = { DbCalendarUserIndex: membership }[name] ?? {}
    const type = collectionNamed(name).type as RowType<SyncDbInterface>
    // Later spreads win: defaults first, then the shared values, then what the log-in reply told
    // of the membership.
    return type.fromJson!({ ...new type().toJson(), ...home, ...known })
  })
  for (const row of rows) await row.save()
  await uploadDue()
  // Comparing with an empty list makes a failure show the offending rows themselves.
  expect(rows.filter(({ isSync, isError }) => !isSync || isError)).toEqual([])
  core.close()
})
