/*
 * Drives the community pages on a phone in the browser while a second user acts through a plain
 * socket client. One system is started for the whole file and keeps its posts from test to test,
 * so each test logs in with mobile numbers of its own and looks for its own words. The phone
 * writes through the pages and the guest reads and reacts through requests, so what one side does
 * can be checked on the other.
 */
import { beforeAll, expect, test } from 'vitest'
import { Client } from '#server/testing/client.ts'
import { tapTwice } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

let system: System

beforeAll(async () => {
  system = await startSystem()
})

/** Somebody else, whose phone nobody looks at. */
async function enter(mobile: string, user_name: string) {
  const client = await Client.open(`http://localhost:${system.port}`)
  await client.logIn(mobile, () => system.smsCode(mobile))
  const socket = await client.connect()
  // The name given here is the one that the notice about the comment shows later.
  await socket.send('ReqGuidChangeUserProfile', { user_name, attribute: '{}' })
  return socket
}

/** The album opens by itself: there is no post without a picture. Two quick taps write one. */
async function writePost(phone: Phone, text: string) {
  // press clicks once, and waits for the shield before it does. The two quick taps therefore need
  // a bare point on the page, here 10 pixels inside the button's corner.
  const { x, y } = (await phone.page.getByRole('button', { name: '发布' }).boundingBox())!
  await tapTwice(phone.page, { x: x + 10, y: y + 10 })
  await press(phone, '继续授权')
  await phone.page.getByRole('checkbox').first().click()
  await phone.page.getByRole('button', { name: /^确认/ }).click()
  await phone.page.getByRole('textbox').last().fill(text)
  await press(phone, '发送')
}

const openCommunity = ({ page }: Phone) => page.getByRole('button', { name: '心空' }).click()
const news = ({ page }: Phone) => page.getByRole('img', { name: '有新消息' })

test('who has been away finds what others did with his post, and his own heart on it', async () => {
  const phone = await openHome(system)
  await openCommunity(phone)
  await writePost(phone, '星期五的晚霞')
  await press(phone, '喜欢')
  await phone.page.getByRole('button', { name: '喜欢 1' }).last().waitFor()
  // He is away from here until phone.open(), so the guest's heart and comment both fall into his
  // absence.
  await phone.page.close()

  const guest = await enter('13800000002', '小林')
  // Takes whichever post comes first in the answer. That is the one just written as long as no
  // earlier test has posted into the shared system.
  const { data: { posts: [{ id: post_id }] } } = await guest.ask('ReqPost', { service: 'getWishingTree' })
  await guest.send('PostLikeCollectionRequest', { is_love: true, operation: 'is_love', operation_type: 'post', post_id })
  await guest.ask('PostCommentRequest', { post_id, content: { say: '真美' }, parent_id: 0, reply_user_id: 0 })

  await phone.open()
  await news(phone).waitFor()
  await openCommunity(phone)
  await press(phone, '消息中心')
  await phone.page.getByText('互动消息').click()
  await phone.page.getByText('真美').click()
  const post = phone.page.locator('.layout', { hasText: '心空详情' })
  // His own heart and the guest's make 2, and pressed shows that his own is still known after the
  // app was opened anew. The click takes his away, which leaves 1 and an unpressed button.
  await post.getByRole('button', { name: '喜欢 2', pressed: true }).click()
  await post.getByRole('button', { name: '喜欢 1', pressed: false }).waitFor()

  await phone.open()
  await openCommunity(phone)
  await press(phone, '消息中心')
  const read = phone.page.getByRole('button', { name: '互动消息' })
  // Between the words and the time no digit may stand: "动态 12:05" matches, "动态 3 12:05" doesn't,
  // so a count left on the row would fail here.
  await expect.poll(() => read.textContent()).toMatch(/小林 评论了你的动态\D+\d\d:\d\d$/)
})

test('an ordinary record does the growth task that the user has chosen for it', async () => {
  const phone = await openHome(system, { mobile: '13800000003' })
  for (const name of ['任务', '去完成']) await press(phone, name)
  await phone.page.getByRole('textbox').last().pressSequentially('小米粥')
  await press(phone, '发送')
  // The answer to the record is awaited before the tasks are opened again, so that the record has
  // been dealt with by then.
  await phone.page.getByText('（测试回复）').waitFor()
  await press(phone, '任务')
  await phone.page.getByText('已完成').waitFor()
})

test('a post that was deleted on a line that had died unnoticed goes as soon as the app is opened again', async () => {
  const phone = await openHome(system, { mobile: '13800000004', alone: true })
  await openCommunity(phone)
  await writePost(phone, '写错了')
  await phone.page.getByText('还没有评论哦～').waitFor()
  phone.goSilent()
  await press(phone, '更多')
  await phone.page.getByText('删除', { exact: true }).click()
  await press(phone, '删除')
  await phone.page.getByText('心空详情').waitFor({ state: 'detached' })
  const guest = await enter('13800000005', '小林')
  // Asks the server anew at each call, which lets the same function be polled below. As one
  // string, the text is found at whatever depth it stands.
  const posts = async () => JSON.stringify((await guest.ask('ReqPost', { service: 'getWishingTree' })).data)
  // The post has gone from the phone's screen, yet the server still has it: the deletion was made
  // on the silent line.
  expect(await posts()).toContain('写错了')

  await phone.goOnline()
  // Killing the app leaves the deletion only what was kept on the phone, so the next start has to
  // send it from there.
  await phone.kill()
  await phone.open()
  await expect.poll(posts).not.toContain('写错了')
})
