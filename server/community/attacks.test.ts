/*
 * Plays a member who posts beyond the daily limit and one who sends malformed ids, and expects a
 * refusal in words rather than a failure.
 */
import { expect, test } from 'vitest'
import { timesADay } from '../limits.ts'
import { Town } from '../testing/town.ts'

test('nobody fills the feed of all others, and tomorrow he may write again', async () => {
  const town = new Town()
  const someone = await town.person('13900000001')
  const write = (say: string) => someone.ask('ReqNewPostParams', { channel_id: 1, content: { say }, is_edit: false })
  let told = {}
  // Counts from 0 up to and including the limit, so it asks once more than timesADay.posts.byOne.
  // Only the last answer is kept, and the texts differ so that none can pass for a post sent
  // again.
  for (let time = 0; time <= timesADay.posts.byOne; time++) told = await write(`第${time}次`)
  expect(told).toMatchObject({ error: '尝试次数过多，请稍后再试' })
  town.wait(1)
  expect(await write('又是新的一天')).toMatchObject({ data: { post: {} } })
  town.core.close()
})

test.each([
  ['ReqPost', { service: 'getWishingTree', last_id: { above: 1 }, op: 'pull_down' }],
  ['ReqCommentList', { post_id: [1] }],
])('%s with an id that is none is refused', async (request, sent) => {
  const town = new Town()
  const someone = await town.person('13900000001')
  expect(await someone.ask(request, sent)).toMatchObject({ error: '无法识别的请求' })
  town.core.close()
})
