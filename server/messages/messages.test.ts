/*
 * Plays two people through posts, loves, visits and comments up to the messages that these leave,
 * then through the deletion of a post and of a comment. Each test works in a fresh Town. The
 * person helper adds shortcuts to one user: news() asks for unread messages as a phone would and
 * returns the rows pushed in reply. It empties that user's list of heard messages first, so a test
 * must look at earlier pushes before it calls news().
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Town } from '../testing/town.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

let town: Town
beforeEach(() => void (town = new Town()))
afterEach(() => town.core.close())

async function person(number: string) {
  const person = await town.person(number)
  const { ask, heard, userId } = person
  /** What came after that message, as the phone stores it. */
  const news = async (last: Json = { updated_at: '1970-01-01 00:00:00.000000' }): Promise<Json> => {
    heard.length = 0
    await ask('ReqUnreadMessage', { user_id: userId, last_time: last.updated_at, last_id: last.id })
    // When nothing is new, no table change is pushed at all, and the result is an empty object.
    return heard.find(({ response }) => response === 'UpdateTableResponse')?.data.data ?? {}
  }
  const love = (post: Json, is_love: boolean) =>
    ask('PostLikeCollectionRequest', { is_love, operation: 'is_love', operation_type: 'post', post_id: post.id })
  const comment = async (post: Json, say: string, to: Json = {}): Promise<Json> =>
    (await ask('PostCommentRequest', { post_id: post.id, content: { say }, parent_id: 0, reply_user_id: 0, ...to })).data.Comment
  return { ...person, news, love, comment }
}

const typesOf = ({ DbMessages = [] }: Json) => DbMessages.map(({ msg_type }: Json) => msg_type)

test('people hear once a day what others do with their posts, their comments and their page, and never of themselves', async () => {
  const [author, guest] = [await person('13900000001'), await person('13900000002')]
  const content = { say: '今天的晚霞', images: [] }
  const { data: { post } } = await author.ask('ReqNewPostParams', { channel_id: 1, content, is_edit: false })
  // Three switches within a day leave a single post_love message: the second love finds its act
  // already noted for today.
  for (const isOn of [true, false, true]) await guest.love(post, isOn)
  // This is the second of the two loves counted below, but it leaves no message, as sender and
  // receiver are the same.
  await author.love(post, true)
  await guest.ask('ReqPost', { service: 'homepage_open', channel_id: author.userId })
  const first = await guest.comment(post, '真美')
  await author.comment(post, '谢谢', { parent_id: first.id, reply_user_id: guest.userId })

  // One each for the love, the visit and the guest's comment.
  expect(author.heard.filter(({ response }) => response === 'ResponseUnreadMessage')).toHaveLength(3)
  const news = await author.news()
  // The order of the keys counts here, too: people and posts come before the messages that refer
  // to them.
  expect(Object.keys(news)).toEqual(['DbUser', 'PostModel', 'DbMessages'])
  expect(news.DbUser).toMatchObject([{ user_id: guest.userId }])
  expect(news.PostModel).toMatchObject([{ id: post.id, love: 2, user_operate: { love: true } }])
  expect(typesOf(news)).toEqual(['post_love', 'visitor', 'comment'])
  const [, , told] = news.DbMessages
  expect(told).toMatchObject({ user_id: guest.userId, revice_user_id: author.userId, title: '评论了你的动态' })
  expect(JSON.parse(told.options)).toMatchObject({ post_id: post.id, reply_content: { say: '真美' }, references_content: { say: '今天的晚霞' } })

  const { DbMessages: [reply] } = await guest.news()
  expect(JSON.parse(reply.options)).toMatchObject({ reply_content: { say: '谢谢' }, references_content: { say: '真美' } })

  // Without an id the whole moment of last_time counts as known, so messages of exactly that time
  // stay out as well.
  expect(await author.news({ updated_at: told.updated_at })).toEqual({})
  // The same act is told again only when the day noted for it is no longer today.
  town.wait(1)
  for (const isOn of [false, true]) await guest.love(post, isOn)
  expect(typesOf(await author.news(told))).toEqual(['post_love'])
})

test('a deleted post is gone from phones that show it, and what messages quoted of it and of its comments, too', async () => {
  const [author, guest] = [await person('13900000001'), await person('13900000002')]
  const write = async (say: string): Promise<Json> =>
    (await author.ask('ReqNewPostParams', { channel_id: 1, content: { say, images: [] } })).data.post
  const remove = ({ id }: Json, operation_type: string) =>
    author.ask('PostLikeCollectionRequest', { operation: 'delete', operation_type, post_id: id })
  const [post, kept] = [await write('今天的晚霞'), await write('明天的晨光')]
  const replies: Json[] = []
  for (const shown of [post, kept]) {
    await guest.ask('ReqCommentList', { post_id: shown.id, last_id: 0 })
    const comment = await guest.comment(shown, '真美')
    replies.push(await author.comment(shown, '谢谢', { parent_id: comment.id, reply_user_id: guest.userId }))
  }
  const { DbMessages: before } = await guest.news()

  guest.heard.length = 0
  expect(await remove(post, 'post')).toMatchObject({ operation: 'delete', post_id: post.id })
  await remove(replies[1]!, 'comment')
  const pushed = guest.heard.filter(({ response }) => ['PostModel', 'Postcomments'].includes(response)).map(({ data }) => data)
  const gone = ({ id }: Json) => ({ id, Deleted: expect.any(String) })
  // Deleting the reply leaves its parent with 0 replies, and the kept post with 1 of its 2
  // comments.
  expect(pushed).toMatchObject([gone(post), gone(replies[1]!), { reply_number: 0 }, { id: kept.id, reply_number: 1 }])
  // Dropping the quotes gives both messages a time later than the newest one, so they come again,
  // in their old order, although the phone already has them.
  const { PostModel, DbMessages } = await guest.news(before.at(-1))
  // Posts that still exist come first; the deleted one is appended as a row marked gone.
  expect(PostModel).toMatchObject([{ id: kept.id }, gone(post)])
  expect(DbMessages.map(({ id }: Json) => id)).toEqual(before.map(({ id }: Json) => id))
  // The texts stood under this key in the quotes, so its absence shows that both kinds of quote
  // were dropped from both messages.
  expect(JSON.stringify(DbMessages)).not.toContain('say')
  expect(await guest.ask('ReqCommentList', { post_id: post.id, last_id: 0 })).toMatchObject({ error: '这条动态已被删除' })
})
