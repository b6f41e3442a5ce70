/*
 * Tests the feeds' controller with a fake socket in place of the server. The fake answers from
 * `stored` and notes each request in `asked`, both of which are set anew before each test. The
 * tests cover paging, asking again, new posts and deletion, and compare the ids shown with those
 * stored.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import type { JsonMap } from '#app/base/json.ts'
import { PostListEvent } from '#app/data/app-events/post-list-event.ts'
import { eventBus } from '#app/base/events.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { make } from '#app/kit/controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { PostListController } from './post-list-controller.ts'
import { ReqPost, RespPostList } from './post-requests.ts'

const socket = WebSocketController.businessInstance
// Plain sends are swallowed; only `sendAsync`, faked below, gives answers.
vi.spyOn(socket, 'send').mockReturnValue(undefined as never)

/** The server's posts, the newest first. */
let stored: number[]
let asked: JsonMap[]
beforeEach(() => {
  stored = Array.from({ length: 14 }, (_, index) => 14 - index)
  asked = []
})
vi.spyOn(socket, 'sendAsync').mockImplementation(async (request) => {
  const page = (request as ReqPost).toJson()
  asked.push(page)
  // A first page has no `last_id`, so Infinity lets every post through. With `last_id` 5 only 4,
  // 3, 2 and 1 are left.
  const older = stored.filter((id) => id < ((page.last_id as number) ?? Infinity))
  return RespPostList.fromJson({ posts: older.slice(0, 10).map((id) => ({ id, user_id: 3 })) }) as never
})

/**
 * Waits for a full page of ten, so `stored` must hold at least ten posts. The test of an empty
 * feed therefore makes its controller itself. `ids` is a function because `posts` is replaced when
 * the list changes.
 */
async function openFeed(request = new ReqPost('getWishingTree')) {
  const feed = make(PostListController, {}, request)
  await vi.waitFor(() => expect(feed.posts).toHaveLength(10))
  return { feed, ids: () => feed.posts.map(({ id }) => id) }
}

test('a feed goes on behind its last post, until a page is short', async () => {
  const { feed, ids } = await openFeed()
  await feed.loadPullDownData()
  await feed.loadPullDownData()
  expect(ids()).toEqual(stored)
  const first = { service: 'getWishingTree' }
  // The first page brings 14 to 5 and the second 4 to 1. Four rows are fewer than ten, so the feed
  // has ended and the third call sends nothing.
  expect(asked).toEqual([first, { ...first, last_id: 5, op: 'pull_down' }])
})

test('asked again, a feed has the new posts on top and all others where they were', async () => {
  const { feed, ids } = await openFeed()
  await feed.loadPullDownData()
  // Two posts are new and 12 is gone. The fresh page is 16 to 13 and 11 to 6, so 12 is missing
  // from the stretch it covers and must go, while 5 to 1 lie behind it and must stay.
  stored = [16, 15, ...stored.filter((id) => id !== 12)]
  await feed.refresh()
  expect(ids()).toEqual(stored)

  const later = feed.older
  // Ids 60 to 21 share none with the old rows. The fresh page ends at 51, and keeping the old rows
  // would hide the gap below it, so only the ten new ones remain and the ended feed must wait for
  // more again.
  stored = Array.from({ length: 40 }, (_, index) => 60 - index)
  await feed.refresh()
  expect([ids(), later.state]).toEqual([stored.slice(0, 10), 'waiting'])
})

test('a feed that was empty has its first post when it is asked again', async () => {
  stored = []
  const feed = make(PostListController, {}, new ReqPost('getWishingTree'))
  await vi.waitFor(() => expect(feed.older.state).toBe('ended'))
  stored = [1]
  await feed.refresh()
  expect(feed.posts).toHaveLength(1)
})

test('a new post comes into the lists that it belongs to', async () => {
  const services = { getWishingTree: undefined, homepage_vlog: 3, homepage_favorite: 3, daily: 1, other: 3 }
  const feeds = await Promise.all(
    Object.entries(services).map(([service, channelId]) => openFeed(new ReqPost(service, { channelId }))),
  )
  // Post 90 is by user 3 in channel 1. "homepage_vlog" compares the author and "daily" the
  // channel, so both take it. The favourites never do, "other" has channel 3, and the home feed
  // has no `channelId` to match.
  eventBus.fire(new PostListEvent(PostModel.fromJson({ id: 90, user_id: 3, channel_id: 1 }), false))
  // `posts` is derived from the changed items by a watcher, which needs a turn before it is read.
  await Promise.resolve()
  expect(feeds.map(({ ids }) => ids()[0])).toEqual([14, 90, 14, 90, 14])
})

test('a post that the user deletes anywhere is gone from every feed', async () => {
  const [home, own] = [await openFeed(), await openFeed(new ReqPost('homepage_vlog', { channelId: 3 }))]
  // The second row is 13 in both feeds. Deleting it through the shared cache moves 12 into its
  // place in each.
  PostListSharedCache.instance.onOperation('delete', home.feed.posts[1]!)
  expect([home.ids()[1], own.ids()[1]]).toEqual([12, 12])
})
