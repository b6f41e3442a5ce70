/*
 * Runs the post page's controller against a faked socket and checks its list of comments, the
 * post's reply count and the stored copy. `openPost` queues the server's answers, makes a page and
 * waits for its first load; each request then takes the next answer from `pages` and leaves its
 * JSON in `asked`. What others do arrives through the socket's listeners or as a status change on
 * the event bus. Both outlive a test, so pages are closed when it ends, and each test has a post
 * id of its own.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import type { JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { PostModel, postModels } from '#app/data/community/post-model.ts'
import { Postcomments } from '#app/data/community/postcomments.ts'
import { make } from '#app/kit/controller.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { PostDetailController } from './post-detail-controller.ts'

const asked: JsonMap[] = []
let pages: JsonMap[][] = []
const socket = WebSocketController.businessInstance
vi.spyOn(socket, 'send').mockReturnValue({ token: 1, request: '', body: '' })
vi.spyOn(socket, 'sendAsync').mockImplementation(async (request) => {
  asked.push((request as { toJson(): JsonMap }).toJson())
  // An empty page and no answer at all differ here: `[]` is truthy and becomes a reply without
  // comments, while a used-up queue gives undefined, as without a network.
  const data = pages.shift()
  return data && (RespListModel.fromJson({ has_more: false, data }) as never)
})

let lastPost = 0
beforeEach(() => {
  setLoginUserId(5)
  asked.length = 0
  lastPost++
})

/** Numbers from one test don't meet those of another. */
const idOf = (number: number) => lastPost * 1000 + number
const reply = (number: number, parent = 1) => ({ id: idOf(number), parent_id: idOf(parent), post_id: lastPost, user_id: 6 })
const comment = (number: number, reply_number = 0, reply_array: JsonMap[] = []) => ({
  id: idOf(number),
  post_id: lastPost,
  user_id: 6,
  reply_number,
  reply_array,
})

async function openPost(reply_number: number, ...answers: JsonMap[][]) {
  pages = answers
  const post = PostModel.fromJson({ id: lastPost, user_id: 6, reply_number })
  const open = () => {
    const page = make(PostDetailController, { arguments: { argv: { post } } })
    // A page that a test closes itself is closed again here, so `close` has to bear a second call.
    onTestFinished(() => page.close())
    return page
  }
  const page = open()
  // Waits for the end of the first load, whether it brought comments or not. `open` alone returns
  // at once, so a test that opens a second page has to wait by itself.
  await vi.waitFor(() => expect(page.older.state).not.toBe('loading'))
  return { post, page, open }
}

/**
 * Takes the post's part off the id again: for post 2, 2007 becomes 7. Numbers must therefore stay
 * below 1000.
 */
const numbers = (comments: readonly Postcomments[]) => comments.map(({ id }) => id % 1000)
const write = (page: PostDetailController, json: JsonMap) => page.addComment(Postcomments.fromJson(json))

test('replies that came along, were asked for and were just written are one list, each once', async () => {
  // The post's 6 are comment 1 and its five replies. Two of those came along, so `rest` starts at
  // 5 - 2 = 3.
  const { post, page } = await openPost(6, [comment(1, 5, [reply(2), reply(3)])], [4, 5, 6, 7].map((id) => reply(id)))
  const [thread] = page.commentList
  expect([numbers(thread!.replies), thread!.rest]).toEqual([[2, 3], 3])
  await write(page, reply(7))
  // The same id a second time must neither lengthen the list nor count: 6 + 1 = 7, not 8.
  await write(page, reply(7))
  expect([numbers(thread!.replies), thread!.rest, post.replyNumber]).toEqual([[2, 3, 7], 3, 7])
  await thread!.loadMore()
  // The request goes on from reply 3, the last one the server sent. Going on from the written 7
  // would skip 4, 5 and 6.
  expect(asked.at(-1)).toMatchObject({ channel_type: 2, post_id: idOf(1), last_id: idOf(3), op: 'pull_down', updated_at: null })
  expect([numbers(thread!.replies), thread!.rest]).toEqual([[2, 3, 4, 5, 6, 7], 0])
  page.deleteComment(thread!.replies[0]!)
  expect([numbers(thread!.replies), thread!.rest, post.replyNumber]).toEqual([[3, 4, 5, 6, 7], 0, 6])
  page.deleteComment(thread!.comment)
  expect([page.commentList, post.replyNumber]).toEqual([[], 0])
})

test('replies that others have deleted meanwhile leave no way to them', async () => {
  const { page } = await openPost(6, [comment(1, 5, [reply(2), reply(3)])], [])
  await page.commentList[0]!.loadMore()
  expect(page.commentList[0]!.rest).toBe(0)
})

test('a further page follows the last comment that came, not the one that was just written', async () => {
  // Ten comments leave `older` open for a further request; the two that come next end it.
  const first = [19, 18, 17, 16, 15, 14, 13, 12, 11, 10].map((id) => comment(id))
  const { page } = await openPost(12, first, [comment(9), comment(8)])
  await write(page, comment(20))
  await page.older.load()
  expect(asked.map(({ last_id, op }) => [last_id, op])).toEqual([[0, 'pull_up'], [idOf(10), 'pull_down']])
  expect(numbers(page.commentList.map((thread) => thread.comment))).toEqual([20, 19, 18, 17, 16, 15, 14, 13, 12, 11, 10, 9, 8])
  expect(page.older.state).toBe('ended')
})

test('the page goes to the comment that was just written', async () => {
  const { page } = await openPost(1, [comment(1)])
  const scrollToRow = vi.fn()
  page.scrollController.attach({ offset: 0, scrollToTop() {}, scrollToRow })
  await write(page, comment(2))
  expect(scrollToRow).toHaveBeenCalledWith(page.commentList[0])
})

test('what is written on one page of a post shows on the other one, and counts once', async () => {
  // The second answer is for the page above. Both pages share one post object, so its count must
  // go to 1 + 1 = 2, although the comment shows on both.
  const { post, page, open } = await openPost(1, [comment(1)], [comment(1)])
  const above = open()
  await vi.waitFor(() => expect(above.commentList).toHaveLength(1))
  await write(above, comment(2))
  above.close()
  expect([numbers(page.commentList.map((thread) => thread.comment)), post.replyNumber]).toEqual([[2, 1], 2])
})

test('what others write and delete while the post is open shows on it, also after the line was down', async () => {
  const { post, page } = await openPost(1, [comment(1)])
  const hear = (reply_number: number) => socket.notifyListeners(PostModel.fromJson({ id: post.id, reply_number }))
  const shows = (...ids: number[]) =>
    vi.waitFor(() => expect(numbers(page.commentList.map((thread) => thread.comment))).toEqual(ids))
  // The post has this count already, so nothing is asked. The first 5 differs and leads to one
  // request, after which two comments and three replies make 5, so the second 5 asks nothing
  // either.
  hear(1)
  pages = [[comment(2), comment(1, 3, [reply(3), reply(4)])]]
  hear(5)
  await shows(2, 1)
  hear(5)
  expect([numbers(page.commentList[1]!.replies), page.commentList[1]!.rest, asked.length]).toEqual([[3, 4], 1, 2])

  const missed = [15, 14, 13, 12, 11, 10, 9, 8, 7, 6]
  // The ten new comments alone don't reach one that was known; comment 2 on the next page does.
  // Comment 1 is missing from the answers and has to go.
  pages = [missed.map((id) => comment(id)), [comment(5), comment(2)]]
  eventBus.fire(new WebSocketStatusChange(QNWebSocketStatus.connected))
  await shows(...missed, 5, 2)
})

test('a post that was opened without a network asks for its first comments alone once there is one', async () => {
  const { page } = await openPost(30)
  // Comments 20 to 11, then 10 to 1. The second ten must stay in the queue: with no known comments
  // there is no gap to close, so the two requests are the unanswered one and this one.
  pages = [10, 20].map((last) => Array.from({ length: 10 }, (_, index) => comment(30 - last - index)))
  eventBus.fire(new WebSocketStatusChange(QNWebSocketStatus.connected))
  await vi.waitFor(() => expect(page.commentList).toHaveLength(10))
  expect(asked).toHaveLength(2)
})

test('a reply to a reply stands under the same comment', async () => {
  const { page } = await openPost(2, [comment(1, 1, [reply(2)])])
  page.selectReply(page.commentList[0]!.replies[0]!)
  expect([page.replyCommentId, page.replyComment!.id]).toEqual([idOf(1), idOf(2)])
  page.clearReply()
  expect([page.replyCommentId, page.replyComment]).toEqual([0, undefined])
})

test('a post that a message led to is stored again with each newer version, until it is deleted', async () => {
  await openLocalStore()
  const { post } = await openPost(0, [], [])
  // Made without `open`, since only this page has `isSaveLocal`; it uses up the second empty
  // answer.
  const page = make(PostDetailController, { arguments: { argv: { post, isSaveLocal: true } } })
  const stored = () => postModels.where({ id: post.id }).find()
  socket.notifyListeners(PostModel.fromJson({ id: post.id + 1 }))
  socket.notifyListeners(PostModel.fromJson({ id: post.id, love: 4 }))
  await vi.waitFor(async () => expect(await stored()).toMatchObject([{ love: 4 }]))
  socket.notifyListeners(PostModel.fromJson({ id: post.id, love: 5 }))
  await vi.waitFor(async () => expect(await stored()).toMatchObject([{ love: 5 }]))
  socket.notifyListeners(PostModel.fromJson({ id: post.id, Deleted: '2024-03-05 08:00:00' }))
  await vi.waitFor(async () => expect(await stored()).toEqual([]))
  page.close()
})
