/*
 * Checks the unread count of the home controller against a running server. One message is left
 * before the log-in and one after it, and both have to be counted.
 */
import { expect, test, vi } from 'vitest'
import { make } from '#app/kit/controller.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { listenerSyncData } from '#app/link/socket/sync-data.ts'
import { receiveServerEvent } from '#app/link/sync/pushes.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { followMessages } from '#app/services/messages/sync-messages.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { runServer } from '#server/testing/running.ts'
import { DuskLeafHomeController } from './dusk-leaf-home-controller.ts'

test('messages light the badge, whether they waited or come now', async () => {
  const server = await runServer()
  const { userId } = await server.phone('13800000001')
  // Nobody is logged in yet, so this message has to wait on the server.
  server.controls.leaveMessage(userId, { msg_type: 'comment', title: '评论了你' })

  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await openSession()
  // The handlers for server events and table updates are in place before the log-in, so that
  // nothing it sets off goes unheard.
  listenerSyncData({ receiveServerEvent, receiveUpdateTableResponse })
  followMessages()
  await logIn(server, '13800000001')

  const home = make(DuskLeafHomeController)
  // The count comes in asynchronously, so the test waits for it instead of reading it once.
  await vi.waitFor(() => expect(home.unreadMessageCount).toBe(1))
  server.controls.leaveMessage(userId, { msg_type: 'like', title: '赞了你' })
  await vi.waitFor(() => expect(home.unreadMessageCount).toBe(2))
  home.close()
  await server.close()
})
