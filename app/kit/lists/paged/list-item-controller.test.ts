/*
 * Drives a paged list through a replaced `sendAsync`, which takes its answers in order from
 * `replies` and records each request in `sent`. `openList` queues the pages, makes the controller
 * and returns it with the ids in its list and the authors handed to its cache. The tests then
 * compare the rows and, where it matters, the requests that were needed for them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BaseModel } from '#app/base/base-model.ts'
import type { JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { DbUser } from '#app/data/user/db-user.ts'
import { make } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ListItemController } from './list-item-controller.ts'
import { ReqList } from './req-list.ts'
import { RespListModel } from './resp-list-model.ts'

class Visitor extends BaseModel {
  static readonly typeName = 'Visitor'
}
registerType(Visitor)


const sent: JsonMap[] = []
const replies: (JsonMap | undefined)[] = []
vi.spyOn(WebSocketController.businessInstance, 'sendAsync').mockImplementation(async (request) => {
  // Turned to JSON at once, because the controller changes and sends the same request object for
  // every page.
  sent.push((request as ReqList).toJson())
  const reply = replies.shift()
  return reply && (RespListModel.fromJson(reply) as never)
})

beforeEach(() => void sent.splice(0))

function openList(...pages: (JsonMap | undefined)[]) {
  replies.push(...pages)
  const authors: number[] = []
  const cache = { addUser: (users: readonly DbUser[]) => void authors.push(...users.map(({ userId }) => userId)) }
  const request = new ReqList(Visitor, { service: 'homepage_visitor', channelId: 7 })
  const list = make(ListItemController<Visitor>, {}, cache, request)
  return { authors, list, ids: () => list.items.map(({ id }) => id) }
}

/**
 * Just the first id becomes a user, so the pages [9, 8] and [5] give the authors [9, 5].
 */
const page = (ids: number[], has_more: boolean) => ({ data: ids.map((id) => ({ id })), has_more, users: [{ id: ids[0] }] })

test('older rows follow page by page until there are no more', async () => {
  const { authors, list, ids } = openList(page([9, 8], true), page([5], false))
  await vi.waitFor(() => expect(ids()).toEqual([9, 8]))
  // The second call finds a load running and returns; the one after them finds the list ended. So
  // two requests are sent in all.
  await Promise.all([list.loadPullDownData(), list.loadPullDownData()])
  await list.loadPullDownData()
  expect(ids()).toEqual([9, 8, 5])
  const first = { service: 'homepage_visitor', channel_id: 7 }
  expect(sent).toEqual([first, { ...first, last_id: 8, op: 'pull_down' }])
  expect(authors).toEqual([9, 5])
})

test('a page that does not come leaves the rows and can be asked for again', async () => {
  // The undefined reply makes `ask` throw before any row is added, which is why the row 9 stays.
  const { list, ids } = openList(page([9], true), undefined, page([8], false))
  await vi.waitFor(() => expect(ids()).toEqual([9]))
  await list.loadPullDownData()
  expect([ids(), list.older.state]).toEqual([[9], 'failed'])
  await list.older.load()
  expect(ids()).toEqual([9, 8])
})

test('a new row appears at the top without a request', async () => {
  const { list, ids } = openList(page([9], false))
  await vi.waitFor(() => expect(ids()).toEqual([9]))
  list.request.postListEventStream.fire(Visitor.fromJson({ id: 10 }))
  await vi.waitFor(() => expect(ids()).toEqual([10, 9]))
  expect(sent).toHaveLength(1)
})
