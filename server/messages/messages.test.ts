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
  for (const isOn of [true, false, true]) await guest.love(post, isOn)
  await author.love(post, true)
  await guest.ask('ReqPost', { service: 'homepage_open', channel_id: author.userId })
  const first = await guest.comment(post, '真美')
  await author.comment(post, '谢谢', { parent_id: first.id, reply_user_id: guest.userId })

  expect(author.heard.filter(({ response }) => response === 'ResponseUnreadMessage')).toHaveLength(3)
  const news = await author.news()
  expect(Object.keys(news)).toEqual(['DbUser', 'PostModel', 'DbMessages'])
  expect(news.DbUser).toMatchObject([{ user_id: guest.userId }])
  expect(news.PostModel).toMatchObject([{ id: post.id, love: 2, user_operate: { love: true } }])
  expect(typesOf(news)).toEqual(['post_love', 'visitor', 'comment'])
  const [, , told] = news.DbMessages
  expect(told).toMatchObject({ user_id: guest.userId, revice_user_id: author.userId, title: '评论了你的动态' })
  expect(JSON.parse(told.options)).toEqual({ post_id: post.id, reply_content: { say: '真美' }, references_content: { say: '今天的晚霞' } })

  const { DbMessages: [reply] } = await guest.news()
  expect(JSON.parse(reply.options)).toMatchObject({ reply_content: { say: '谢谢' }, references_content: { say: '真美' } })

  expect(await author.news({ updated_at: told.updated_at })).toEqual({})
  town.wait(1)
  for (const isOn of [false, true]) await guest.love(post, isOn)
  expect(typesOf(await author.news(told))).toEqual(['post_love'])
})
