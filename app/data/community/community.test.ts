/*
 * Checks how posts and comments take over newer JSON, how their bodies are read, and how they
 * survive storing and syncing. Known objects are shared by the whole module and may outlive a
 * test, so each test first sets the values that it compares.
 */
import { beforeEach, expect, test } from 'vitest'
import { writeJson, type JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbComments } from './db-comments.ts'
import { PostModel, postModels } from './post-model.ts'
import { Postcomments } from './postcomments.ts'
import { react } from './reactions.ts'

// The known objects are kept per user, so a test that logs in as somebody else must not affect the
// next one.
beforeEach(() => setLoginUserId(5))

const content = (say: string, images: string[] = []) => writeJson({ say, images })
const post = (values: JsonMap) => PostModel.fromJson({ id: 7, user_id: 6, ...values })

// The second version is silent about the user's own love, which therefore stays true. The third
// fails on its reply number before anything is assigned, so love stays 2. User 6 gets an object of
// his own.
test('a post has one object, which follows every version that comes', () => {
  const shown = post({ content: content('早'), love: 1, user_operate: { love: true } })
  expect(shown.getContent()).toBe('早')
  expect(post({ content: content('早安'), love: 2 })).toBe(shown)
  expect([shown.getContent(), shown.love, shown.userOperate.love]).toEqual(['早安', 2, true])
  expect(() => post({ love: 3, reply_number: 'many' })).toThrow()
  expect(shown.love).toBe(2)
  setLoginUserId(6)
  expect(post({}).userOperate.love).toBe(false)
})

// The answer with 4 doesn't know of the user's love yet, so 5 is shown. The answer with 5 and true
// confirms it; after that, 4 and false are taken as they come.
test('what the user has just done counts, also when an older answer comes after it', () => {
  const version = (love: number, isMine: boolean) => post({ love, user_operate: { love: isMine } })
  const shown = version(2, false)
  react(shown, 'love')
  version(4, false)
  expect([shown.love, shown.userOperate.love]).toEqual([5, true])
  version(5, true)
  version(4, false)
  expect([shown.love, shown.userOperate.love]).toEqual([4, false])
})

// A body that begins like JSON but can't be parsed shows nothing, while other text is shown as it
// is. When reading a picture fails, the text goes with it.
test.each([
  ['{"say":"晚安","images":["https://a.cn/1.jpg","javascript:alert(1)"]}', '晚安', ['https://a.cn/1.jpg']],
  ['旧的纯文字', '旧的纯文字', []],
  ['{"say":', '', []],
  ['{"say":"早","images":["https://a.cn/1.mp4?video=99999999999999999999"]}', '', []],
  [undefined, '', []],
])('the body %s', (text, say, images) => {
  for (const shown of [PostModel.fromJson({ content: text }), Postcomments.fromJson({ content: text })])
    expect([shown.getContent(), shown.images]).toEqual([say, images])
})

// The copy with localId 0 passes for a new row, so only the unique id can make it replace the
// first.
test('a stored post takes the place of its earlier version and keeps all that was sent', async () => {
  await openLocalStore()
  const json = { love: 3, content: content('说说 #旅行# 吧'), tags: ['海'], attribute: '{"is_card":false}' }
  await post(json).save()
  const sent = post({ ...json, love: 4 })
  await PostModel.of({ ...sent, localId: 0 }).save()
  const [stored, ...others] = await postModels.where({ id: 7 }).find()
  expect(others).toEqual([])
  expect(stored!.toJson()).toEqual(sent.toJson())
  expect([stored!.isCard, stored!.channelTitle, PostModel.shownFor(stored!)]).toEqual([false, '旅行', sent])
})

// The second JSON has neither replies nor a deletion, and both stay; the new like still counts.
test('a late page revives no deleted comment and takes no replies away', () => {
  const shown = Postcomments.fromJson({ id: 1, reply_array: [{ id: 2 }], Deleted: '2024-03-05 08:00:00' })
  Postcomments.fromJson({ id: 1, like: 4 })
  expect([shown.like, shown.reply.map(({ id }) => id), shown.deleted]).toEqual([4, [2], '2024-03-05 08:00:00.000000'])
})

// The first pass turns a list into text; the second must not encode that text again.
test('the lists of a synced comment go back as they came, however often', () => {
  const twice = (json: JsonMap) => DbComments.fromJson(DbComments.fromJson(json).toJson()).toJson()
  expect(twice({ id: 1, images: [{ url: 'a' }] })).toMatchObject({ images: '[{"url":"a"}]', reply: '[]' })
  expect(twice({ id: 1, images: '[]', reply: {} })).toMatchObject({ images: '[]', reply: '[]' })
})
