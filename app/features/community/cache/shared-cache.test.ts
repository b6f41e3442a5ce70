/*
 * Checks what becomes of a reaction or a deletion: it changes the shown object at once, goes out
 * over the socket and is kept until an answer comes. Spies replace the socket, so a test decides
 * itself what the server answers, or that it stays silent. The cache is one instance for all
 * tests, while user 5 is logged in and the stores are opened before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { Postcomments } from '#app/data/community/postcomments.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import type { PostLikeCollectionRequest } from './post-like-collection-request.ts'
import { PostListSharedCache } from './post-list-shared-cache.ts'
import { tellLeftDeeds, tellLeftDeletions } from './tell-deed.ts'

const cache = PostListSharedCache.instance
const send = vi.spyOn(WebSocketController.businessInstance, 'send').mockReturnValue(undefined as never)
/**
 * Reads the latest call, so it has to be asked right after the deed in question.
 */
const told = () => (send.mock.lastCall![0] as PostLikeCollectionRequest).toJson()

beforeEach(async () => {
  setLoginUserId(5)
  await openLocalStore()
  await openMirrors()
})

test('what the user does shows at once, and again takes it back', () => {
  const post = PostModel.fromJson({ id: 7, love: 2 })
  cache.onOperation('is_love', post)
  expect([post.love, post.userOperate.love]).toEqual([3, true])
  expect(told()).toEqual({ is_love: true, operation: 'is_love', post_id: 7, operation_type: 'post' })
  // The same call turns the first around: love goes from 2 to 3 and back to 2, and the server
  // hears is_love false, not a missing value.
  cache.onOperation('is_love', post)
  expect([post.love, told().is_love]).toEqual([2, false])
  cache.onOperation('is_report', post)
  expect([post.report, post.userOperate.repost]).toEqual([1, true])

  const comment = Postcomments.fromJson({ id: 8, like: 1 })
  cache.onOperationComment('is_like', comment)
  expect([comment.like, told()]).toEqual([2, { is_like: true, operation: 'is_like', post_id: 8, operation_type: 'comment' }])
  // The report of a comment is told without a flag, whereas is_like carries its state.
  cache.onOperationComment('is_report', comment)
  expect(told()).toEqual({ operation: 'is_report', post_id: 8, operation_type: 'comment' })
})

test('a user stays one object, and one who never came is a placeholder', () => {
  const came = (user_name: string, updated_at: string) =>
    cache.addUser([DbUser.fromJson({ id: 6, user_name, attribute: `{"city":"${user_name}"}`, updated_at })])
  came('小林', '2024-03-05 08:00:00')
  const shown = cache.getUser(6)
  // Only a later updated_at counts: 08:00 once more and 07:00 change nothing, while 09:00 is
  // written into the object that is already shown.
  came('没有改', '2024-03-05 08:00:00')
  expect(shown.userName).toBe('小林')
  came('大林', '2024-03-05 09:00:00')
  came('从前的名字', '2024-03-05 07:00:00')
  expect([shown.userName, shown.getAttr('city'), cache.getUser(6) === shown]).toEqual(['大林', '大林', true])
  expect(cache.getUser(9)).toMatchObject({ userName: '小星豆', isLocal: true })
})

test('a deed is told until the server answers, by him who did it', async () => {
  const line = vi.spyOn(WebSocketController.businessInstance, 'sendAsync')
  // An answer of undefined counts as none, so the deletion stays in the draft.
  line.mockResolvedValue(undefined)
  cache.onOperation('delete', PostModel.fromJson({ id: 9 }))
  // Neither a failure without isRefusal nor a refusal that is a fault as well ends the deed.
  for (const more of [{}, { isRefusal: true, isFault: true }]) {
    line.mockRejectedValue(new WebSocketErrorResponse({ error: 'Network connection failed', ...more }))
    expect(await tellLeftDeletions()).toBe(false)
  }
  line.mockClear().mockImplementation(async (request) => request as never)
  // Deeds are kept by user: user 6 has none to tell, though the deletion of user 5 still waits.
  setLoginUserId(6)
  await tellLeftDeeds()
  expect(line).not.toHaveBeenCalled()
  setLoginUserId(5)
  // The first round gets its request back as the answer and drops the deed from the draft, so the
  // second sends nothing.
  for (const _ of ['told', 'nothing left to tell']) await tellLeftDeeds()
  expect(await tellLeftDeletions()).toBe(true)
  expect(line).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ operation: 'delete', postId: 9 }), expect.anything())
})

test('what another phone has taken back is gone from this one once the server has answered', async () => {
  const { promise: answer, resolve } = Promise.withResolvers<never>()
  vi.spyOn(WebSocketController.businessInstance, 'sendAsync').mockReturnValue(answer)
  // The row says love 2 and not loved each time. An unanswered deed is laid over it, which gives 3
  // and true; after the answer the row stands as it came.
  const arrive = () => PostModel.fromJson({ id: 10, love: 2, user_operate: { love: false } })
  const post = arrive()
  cache.onOperation('is_love', post)
  expect(arrive()).toMatchObject({ love: 3, userOperate: { love: true } })
  resolve({} as never)
  await vi.waitFor(() => expect(arrive()).toMatchObject({ love: 2, userOperate: { love: false } }))
})
