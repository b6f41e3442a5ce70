/*
 * Runs the community through a running server and its sockets: feeds, comments, reactions, visits
 * and the news that follow from them. One server serves all the tests, so accounts and posts
 * outlive the test that made them, and each test signs in phone numbers of its own. The test of
 * the feed has to stay first, because its last page holds exactly one post and anything posted
 * earlier would lengthen it. The helper person signs somebody in and wraps the requests that the
 * tests repeat.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { runServer } from '../testing/running.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let server: Awaited<ReturnType<typeof runServer>>
// The void makes the hook return nothing; Vitest would take a function returned from beforeAll for
// a clean-up.
beforeAll(async () => void (server = await runServer()))
afterAll(() => server.close())

const content = (say: string, images: string[] = []) => ({ say, images, audio_path: '', tags: [], text_is_need_ai_analysis: true })

const idsOf = (rows: Json[]) => rows.map(({ id }) => id)

/**
 * Signs in and connects, then hands out helpers bound to this one connection, so that two people
 * in a test act and hear separately.
 */
async function person(number: string) {
  const { client, userId } = await server.phone(number)
  const socket = await client.connect()
  const ask = async (request: string, data: Json) => (await socket.ask(request, data)).data
  const post = async (say: string, more: Json = {}): Promise<Json> => {
    const { data } = await ask('ReqNewPostParams', { channel_id: 1, content: content(say), is_edit: false, ...more })
    return data.post
  }
  // Comments directly on the post unless more names a parent; the spread comes last so that it can
  // replace the zeros.
  const comment = async (post: Json, say: string, more: Json = {}): Promise<Json> => {
    const sent = { post_id: post.id, content: content(say), parent_id: 0, reply_user_id: 0, ...more }
    return (await ask('PostCommentRequest', sent)).data.Comment
  }
  // Also fetches replies: the comment then takes the place of the post, since its id travels as
  // post_id, and more sets channel_type to 2.
  const commentsOf = (post: Json, more: Json = {}) =>
    ask('ReqCommentList', { channel_type: 0, post_id: post.id, last_id: 0, op: 'pull_up', updated_at: null, ...more })
  return { client, userId, socket, ask, post, comment, commentsOf }
}

test('a feed gives ten posts at a time, each once, though others come and go meanwhile', async () => {
  const [mother, father] = [await person('13900000001'), await person('13900000002')]
  const posts: Json[] = []
  // Puts each new post in front, so the array has the order of the feed, newest first: index 0 is
  // day 21 and index 20 is day 1.
  for (let day = 1; day <= 21; day++) posts.unshift(await mother.post(`第${day}天`))

  const first = await father.ask('ReqPost', { service: 'getWishingTree' })
  await mother.post('又一天')
  // Deletes the last post of the first page, the very one whose id the next request starts from.
  // The feed must go on below that id although no such post exists any longer.
  await mother.socket.send('PostLikeCollectionRequest', { operation: 'delete', operation_type: 'post', post_id: posts[9]!.id })
  const next = (page: Json) =>
    father.ask('ReqPost', { service: 'getWishingTree', op: 'pull_down', last_id: page.posts.at(-1).id })
  const second = await next(first)
  const third = await next(second)
  const ids = [first, second, third].map((page) => idsOf(page.posts))
  // The 21 posts fall into pages of 10, 10 and 1. The post written meanwhile has a higher id and
  // so turns up in none of the later pages.
  expect(ids).toEqual([idsOf(posts.slice(0, 10)), idsOf(posts.slice(10, 20)), idsOf(posts.slice(20))])
  expect(first.users).toEqual([expect.objectContaining({ user_id: mother.userId })])
})

test('comments come with their oldest replies, the rest on demand, and take them along when they go', async () => {
  const [author, guest] = [await person('13900000003'), await person('13900000004')]
  const post = await author.post('今天的晚霞')
  const comment = await guest.comment(post, '真美')
  const replies: Json[] = []
  for (const say of ['一', '二', '三', '四'])
    replies.push(await author.comment(post, say, { parent_id: comment.id, reply_user_id: guest.userId }))
  // Answers a reply instead of the comment. Replies are kept one level deep, so the parent
  // expected below is the comment and not the reply.
  const toReply = { parent_id: replies[0]!.id, reply_user_id: author.userId }
  replies.push(await guest.comment(post, '五', toReply))
  // The same words to the same parent give back the comment that exists already; the count of 5
  // further down would otherwise be 6.
  expect(await guest.comment(post, '五', toReply), 'sent again after a time-out').toEqual(replies[4])
  expect(replies[4]).toMatchObject({ parent_id: comment.id, reply_user_id: author.userId })
  await author.comment(post, '谢谢大家')

  const page = await author.commentsOf(post)
  expect(idsOf(page.data)).toEqual([expect.any(Number), comment.id])
  // The count covers all five replies while only the two oldest are embedded.
  expect(page.data[1]).toMatchObject({ reply_number: 5, reply_array: idsOf(replies.slice(0, 2)).map((id) => ({ id })) })
  expect(idsOf(page.users).sort()).toEqual([author.userId, guest.userId])
  // Goes on after the second reply, the last one embedded, and so gets the remaining three without
  // repeating any.
  const rest = await author.commentsOf(comment, { channel_type: 2, op: 'pull_down', last_id: replies[1]!.id })
  expect(idsOf(rest.data)).toEqual(idsOf(replies.slice(2)))

  await guest.socket.send('PostLikeCollectionRequest', { operation: 'delete', operation_type: 'comment', post_id: comment.id })
  // Of the seven comments only the author's thanks are left to count. Neither commenting nor
  // deleting has moved the updated_at of the post.
  expect((await author.ask('ReqPost', { service: 'homepage_vlog', channel_id: author.userId })).posts).toMatchObject([
    { id: post.id, reply_number: 1, updated_at: post.updated_at },
  ])
})

test('a post is changed by its author alone, sent again it stays one, and a reaction counts once a person', async () => {
  const [author, reader] = [await person('13900000005'), await person('13900000006')]
  const post = await author.post('今天')
  // The whole post is compared, id included, so the repeat has returned the first one and not a
  // copy.
  expect(await author.post('今天')).toEqual(post)
  // With is_edit set, channel_id carries the id of the post to change. The channel itself stays as
  // it was, which the 1 expected further down shows.
  const change = { channel_id: post.id, content: content('今天下雨'), is_edit: true }
  expect(await reader.ask('ReqNewPostParams', change)).toMatchObject({ error: '只能编辑自己的动态' })
  const react = (operation: string, state: object) =>
    reader.socket.send('PostLikeCollectionRequest', { ...state, operation, post_id: post.id, operation_type: 'post' })
  // Setting love twice, taking it back and setting it again must end at a count of 1: what counts
  // is the state and not the number of requests.
  for (const is_love of [true, true, false, true]) await react('is_love', { is_love })
  await react('is_favorite', { is_favorite: true })
  // Comes from the reader, who is not the author, so the post must survive it; the favorites read
  // next still contain it.
  await react('delete', {})

  const { posts: kept } = await reader.ask('ReqPost', { service: 'homepage_favorite', channel_id: reader.userId })
  expect(kept).toMatchObject([{ love: 1, favorite: 1, updated_at: post.updated_at, user_operate: { love: true, like: false } }])
  const { data } = await author.ask('ReqNewPostParams', change)
  // Names the updated_at from before the first change. An edit based on an older state is refused,
  // so it can't overwrite what was saved in between; the change above named no time and went
  // through.
  const outdated = { ...change, content: content('今天刮风'), updated_at: post.updated_at }
  expect(await author.ask('ReqNewPostParams', outdated)).toMatchObject({ error: expect.stringContaining('刚刚更新过') })
  expect(author.socket.heard.findLast(({ response }) => response === 'PostModel')!.data, 'to be joined').toEqual(data.post)
  expect(data.post).toMatchObject({ id: post.id, channel_id: 1, love: 1, user_operate: { love: false } })
  expect(data.post.updated_at > post.updated_at).toBe(true)
  // Reading the comments counts as opening the post: the reader is sent its current state, and is
  // told when somebody comments on it afterwards.
  await reader.commentsOf(post)
  await author.comment(post, '雨停了')
  // The answer is not looked at. Waiting for it lets what was pushed to this socket before arrive
  // first.
  await reader.ask('ReqChannels', { version: '' })
  const pushed = reader.socket.heard.filter(({ response }) => response === 'PostModel').map(({ data }) => data)
  // The author's copy carries the author's reactions, so those of the reader have to be put in
  // before comparing.
  const seen = { ...data.post, user_operate: kept[0].user_operate }
  expect(pushed, 'opened, then commented on by somebody else').toEqual([seen, { ...seen, reply_number: 1 }])
})

test('whom a deed concerns hears of it at once, of likes once a day, and gets who and what it is about', async () => {
  const [author, guest] = [await person('13900000007'), await person('13900000008')]
  const post = await author.post('门前的桂花')
  const comment = await guest.comment(post, '好香')
  await author.comment(post, '送你一枝', { parent_id: comment.id, reply_user_id: guest.userId })
  // Love is given, withdrawn and given again, and still leaves a single message of the kind
  // post_love below.
  for (const is_love of [true, false, true])
    await guest.socket.send('PostLikeCollectionRequest', { is_love, operation: 'is_love', post_id: post.id, operation_type: 'post' })
  // The guest opens the homepage twice and the owner once. The owner's own visit leaves no trace,
  // hence one visitor with a count of 2.
  for (const visitor of [guest, guest, author]) await visitor.ask('ReqPost', { service: 'homepage_open', channel_id: author.userId })
  // Here last_id carries a number of likes and uuid marks the request. The expected total of 5 is
  // 2 and 3: the repeat under uuid 7 counts once, and -1 and 1e12 add nothing.
  for (const [last_id, uuid] of [[2, 7], [2, 7], [-1], [1e12], [3, 8]])
    await guest.ask('ReqPost', { service: 'homepage_like', channel_id: author.userId, last_id, uuid })
  const visits = await guest.ask('ReqList', { service: 'homepage_visitor', channel_id: author.userId })
  expect(visits).toMatchObject({ has_more: false, data: [{ visitor_id: guest.userId, visit_count: 2 }], users: [{ id: guest.userId }] })
  const { users } = await guest.ask('ReqPost', { service: 'homepage_vlog', channel_id: author.userId })
  expect(JSON.parse(users[0].attribute)).toEqual({ visitorCount: 5 })

  // Asks for everything since 1970, then waits for the table update that contains messages,
  // because the news arrive as a push and not as the answer.
  const news = async ({ socket, ask }: typeof author) => {
    await ask('ReqUnreadMessage', { last_time: '1970-01-01 00:00:00.000000' })
    const { data } = await socket.next(({ response, data }) => response === 'UpdateTableResponse' && data.data.DbMessages)
    return data.data
  }
  // One notice for each of the four messages listed below; the repeated love, visit and likes
  // caused no further ones.
  expect(author.socket.heard.filter(({ response }) => response === 'ResponseUnreadMessage')).toHaveLength(4)
  const { DbUser, PostModel, DbMessages } = await news(author)
  expect(DbMessages.map(({ msg_type }: Json) => msg_type)).toEqual(['comment', 'post_love', 'visitor', 'home_like'])
  expect(JSON.parse(DbMessages[0].options)).toMatchObject({
    post_id: post.id,
    reply_content: { say: '好香' },
    references_content: { say: '门前的桂花' },
  })
  // The users and posts that the messages refer to come along once each, although the guest is
  // behind all four messages.
  expect([idsOf(DbUser), idsOf(PostModel)]).toEqual([[guest.userId], [post.id]])
  const reply = (await news(guest)).DbMessages
  expect(reply).toMatchObject([{ title: '回复了你的评论', revice_user_id: guest.userId }])
})
