/*
 * Checks how a phone catches up on its unread messages when several of them carry the same time.
 */
import { expect, test } from 'vitest'
import type { Message } from '../socket/connection.ts'
import { connect, core, type Json, logIn } from '../testing/open-core.ts'

test('a phone gets what came to its user after its newest message, even at the same moment', async () => {
  const [phone, stranger] = [await logIn('13800000001'), await logIn('13800000002')]
  const updated_at = '2024-03-05 08:00:00.000000'
  const { socket, messages } = connect(phone)
  for (const title of ['一', '二', '三']) core.leaveMessage(phone.userId, { title, updated_at })
  core.leaveMessage(stranger.userId, { title: '四' })
  // Emptying the list leaves only what the request below brings; the first push told of 一, which
  // the phone then names as its newest.
  const [{ message }] = messages.splice(0).map(({ data }) => data as Json) as [Json]
  // At equal times the id decides: 二 and 三 were written after 一, so both still count as new.
  const data = { last_time: updated_at, last_id: message.id }
  await socket.request(1, { request: 'ReqUnreadMessage', calendarId: 0, data })
  const [change, answer] = messages as [Message, Message]
  expect((change.data as Json).data.DbMessages.map(({ title }: Json) => title)).toEqual(['二', '三'])
  expect(answer).toMatchObject({ response: 'RespUnreadMessageList', token: 1, data: { count: 2 } })
})
