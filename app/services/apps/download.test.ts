/*
 * Calls downloadApps three times against prepared answers and checks the stored types, the time
 * sent with each question and the event after each answer.
 */
import { expect, test, vi } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import { EventMenstruationUpdate } from '#app/data/app-events/event-menstruation-update.ts'
import { apps, DbApps } from '#app/data/apps/db-apps.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { downloadApps } from './download.ts'

const entry = (id: number, name: string, updated_at: string) => ({ id, name, form_name: `form ${id}`, sort: 0, is_cate: 0, updated_at })

test('what the server has changed joins the known record types, and the next question begins there', async () => {
  await openLocalStore()
  await openMirrors()
  for (const id of [1, 2]) await DbApps.fromJson(entry(id, '旧', '2024-01-01')).save()
  // Only the first answer has news. The empty ones bring no time either, and must not wipe out the
  // stored one.
  const replies = [{ apps: [entry(2, '新', '2024-02-01')], app_all_last_update_time: '2024-02-01' }, { apps: [] }, { apps: [] }]
  const ask = vi.spyOn(UserProvider.instance, 'getApps')
  for (const data of replies)
    ask.mockResolvedValueOnce({ shouldBindWithResponse: async (read: (data: object) => unknown) => read(data) } as never)
  const hear = vi.fn()
  eventBus.on(EventMenstruationUpdate, hear)
  for (const _ of replies) await downloadApps()
  // The event comes after empty answers, too.
  expect(hear).toHaveBeenCalledTimes(3)
  expect(apps.all.map(({ name }) => name)).toEqual(['旧', '新'])
  // The first question has no time to begin from and sends an empty text.
  expect(ask.mock.calls.map(([since]) => since)).toEqual(['', '2024-02-01', '2024-02-01'])
})
