/*
 * Pushes rows through receiveUpdateTableResponse and checks what the unread count, the next
 * question to the server and the stored collections make of them. Before each test the clock is
 * set to 09:00, user 5 is logged in and the local store is opened. The clock is manual, so a
 * reminder falls due only when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { dbMessages } from '#app/data/messages/db-messages.ts'
import { dbUsers } from '#app/data/user/db-user.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { requestSyncNewMessage } from './sync-messages.ts'
import { followUnreadCount } from './unread-count.ts'
import type { ReqUnreadMessage } from './unread-messages.ts'

const at = (time: string) => `2024-03-05 ${time}:00.000000`
/**
 * A row with the server's column names; its id is found again as remoteId. By default it belongs
 * to the user logged in and was changed an hour before the clock's start.
 */
const message = (id: number, values: JsonMap = {}) =>
  ({ id, uuid: id + 100, updated_at: at('08:00'), revice_user_id: 5, msg_type: 'comment', ...values })
const receive = (...DbMessages: JsonMap[]) => receiveUpdateTableResponse({ DbMessages })

let clock: ManualClock
beforeEach(async () => {
  setClock((clock = new ManualClock('2024-03-05T09:00')))
  setLoginUserId(5)
  await openLocalStore()
})
afterEach(() => setClock())

// At first only message 1 counts: 2 is still to come, 3 belongs to user 6 and 4 is deleted.
test('a message counts from its reminder until it is read, and never again', async () => {
  await receive(
    message(1),
    message(2, { reminder: at('11:00') }),
    message(3, { revice_user_id: 6 }),
    message(4, { is_delete: true }),
  )
  const show = vi.fn()
  const cancel = followUnreadCount(show)
  // The live query reports asynchronously, so this retries until the latest call has the count.
  const isShown = (count: number) => vi.waitFor(() => expect(show).toHaveBeenLastCalledWith(count))
  await isShown(1)
  // Ends at 11:00:01. At 11:00 sharp the reminder still counts as coming, because
  // followUnreadCount compares with >=, and its timers wait a minute at most, so many of them
  // follow one another on the way.
  await clock.advance(2 * 3_600_000 + 1000)
  await isShown(2)

  const read = (await dbMessages.where({ remoteId: 1 }).first())!
  await Object.assign(read, { isRead: 1 }).save()
  await isShown(1)
  // The newer row of message 1 says nothing about being read, so the local mark has to survive it.
  // Messages 2 and 5 make the count.
  await receive(message(1, { title: '新标题', updated_at: at('12:00') }), message(5))
  await isShown(2)
  expect(read).toMatchObject({ title: '新标题', isRead: 1 })
  cancel()
})

// Only message 1 qualifies: 2 and 4 belong to user 6, and 3 is newer but not due before 10:00.
test('the server is asked for what came after the newest message that is due', async () => {
  const send = vi.spyOn(WebSocketController.businessInstance, 'send').mockReturnValue(undefined as never)
  const asked = async () => {
    await requestSyncNewMessage()
    return (send.mock.lastCall![0] as ReqUnreadMessage).toJson()
  }
  // last_id is undefined here, which toEqual treats like a missing key.
  expect(await asked()).toEqual({ user_id: 5, last_time: '1970-01-01 00:00:00.000000' })
  await receive(
    message(1),
    message(2, { updated_at: at('08:10'), revice_user_id: 6, msg_type: 'system' }),
    message(3, { updated_at: at('08:20'), reminder: at('10:00') }),
    message(4, { updated_at: at('08:30'), revice_user_id: 6 }),
  )
  expect(await asked()).toEqual({ user_id: 5, last_time: at('08:00'), last_id: 1 })
})

test('the posts and people that messages are about come with them, and one that is broken keeps no other away', async () => {
  const post = (id: number, love: number) => ({ id, user_id: 5, love })
  const person = { id: 6, user_id: 6, user_name: '小林' }
  await receiveUpdateTableResponse({
    DbUser: [{ user_name: '没有号码' }, person],
    PostModel: [{ id: 'seven' }, post(7, 1), post(8, 2)],
    DbMessages: [message(1)],
  })
  await receiveUpdateTableResponse({ PostModel: [post(7, 3)] })
  // Imported only now, so that this test doesn't load the post model itself before the rows
  // arrive.
  const { postModels } = await import('#app/data/community/post-model.ts')
  expect(await postModels.where().sort('id').pick('id', 'love')).toEqual([{ id: 7, love: 3 }, { id: 8, love: 2 }])
  expect([await dbUsers.where().values('userName'), await dbMessages.where().count()]).toEqual([['小林'], 1])
})
