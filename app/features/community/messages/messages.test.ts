/*
 * Runs the list of interactions and the inbox against the local store, with rows that arrive as
 * table updates for login user 5. Loading goes on in the background, so the tests wait until the
 * unread ids settle before they look at the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { writeJson, type JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { dbMessages } from '#app/data/messages/db-messages.ts'
import { make } from '#app/kit/controller.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { InteractiveController } from './interactions/interactive-controller.ts'
import { MessagesController } from './messages-controller.ts'

/**
 * A row from user 6 to user 5, unless values say otherwise; they are spread last and win. The id
 * becomes the last digit of the seconds, so 4 is newer than 1. Ids of two digits or more need
 * their own updated_at.
 */
const message = (id: number, msg_type: string, values: JsonMap = {}, options: JsonMap = {}) => ({
  id,
  uuid: id,
  user_id: 6,
  revice_user_id: 5,
  updated_at: `2024-03-05 08:00:0${id}`,
  msg_type,
  options: writeJson(options),
  ...values,
})
const unread = () => dbMessages.where({ isRead: 0 }).sort('remoteId').values('remoteId')

beforeEach(async () => {
  setLoginUserId(5)
  await openLocalStore()
})

test('a message that is broken takes no other away; whoever looks has read them all', async () => {
  // One text comes as an object and the other as JSON in a string; both must be read.
  const words = { reply_content: { say: '真美' }, references_content: '{"say":"晚霞"}' }
  const DbMessages = [
    message(1, 'comment', {}, { post_id: 7, ...words }),
    message(2, 'like', {}, { post_id: 'seven' }),
    message(3, 'home_like', {}, { users: [6, 8] }),
    message(4, 'wave'),
    message(5, 'comment', { revice_user_id: 9 }),
    message(6, 'system'),
  ]
  await receiveUpdateTableResponse({ DbMessages })
  const page = make(InteractiveController)
  // 2 is read although its post id is broken and it isn't shown. 5 is for user 9 and 6 is news, so
  // both stay unread.
  await vi.waitFor(async () => expect(await unread()).toEqual([5, 6]))
  expect(page.messages).toMatchObject([
    { message: { remoteId: 4 }, place: undefined },
    { message: { remoteId: 3 }, place: 'users', userIds: [6, 8] },
    { message: { remoteId: 1 }, place: 'post', postId: 7, reply: '真美', reference: '晚霞' },
  ])
  page.close()

  const older = { updated_at: '2024-03-04 08:00:00' }
  // With the four from before, user 5 now has 105 interactions, five more than the list takes;
  // still none of them may stay unread.
  await receiveUpdateTableResponse({ DbMessages: Array.from({ length: 101 }, (_, index) => message(100 + index, 'like', older)) })
  const next = make(InteractiveController)
  await vi.waitFor(async () => expect(await unread()).toEqual([5, 6]))
  next.close()
})

test('the inbox follows what comes; news of the makers are read by whom they are for', async () => {
  const page = make(MessagesController)
  // The first load must have found an empty store, so that what follows shows the page reacting to
  // new rows.
  await vi.waitFor(() => expect(page.isEmpty).toBe(true))
  const DbUser = [{ id: 6, user_id: 6, user_name: '小林' }]
  const DbMessages = [
    message(1, 'system'),
    message(2, 'like'),
    message(3, 'system', { revice_user_id: 9 }),
    message(4, 'system', { revice_user_id: 0 }),
  ]
  await receiveUpdateTableResponse({ DbUser, DbMessages })
  // The inbox marks only news: 2 is an interaction and waits, 3 is for user 9. 4, addressed to 0,
  // counts for user 5 too.
  await vi.waitFor(async () => expect(await unread()).toEqual([2, 3]))
  expect(page.systemMessages).toMatchObject([{ remoteId: 4 }, { remoteId: 1 }])
  expect(page).toMatchObject({ isEmpty: false, unreadInteractions: 1, latestInteraction: { remoteId: 2 } })
  expect(PostListSharedCache.instance.getUser(6).userName).toBe('小林')
  page.close()
})
