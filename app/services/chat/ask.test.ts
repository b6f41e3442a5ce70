/*
 * Runs whole turns through ask and the search for a conversation, on the local store but with the
 * socket's sending replaced. Outgoing messages are noted in a list, and the server's side is
 * played by hand: pieces of an answer, an error for the message sent last, or a newly opened
 * session. The map of openers lives as long as the module, so a first question that user 1 left
 * open in calendar 5 would keep the next test's first one waiting.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbChatLogs, dbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { ChatType, DbChatSession } from '#app/data/chat/db-chat-session.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController, type WebSocketResponse } from '#app/link/socket/web-socket-controller.ts'
import { updateIncrementalItemState } from '#app/link/sync/pushes.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { ask, askAgain, sendUnanswered, stopHearing } from './ask.ts'
import { ChatReceiveTypingMsg, ChatSessionResponse, type ChatMessage } from './messages/chat.ts'

const socket = WebSocketController.businessInstance
const chat = { chatType: ChatType.live, calendarUuid: 5, chatSessionId: 7, botProfileId: 1 }
let sent: string[]
let fail: (payload: WebSocketErrorResponse) => unknown

beforeEach(async () => {
  await openLocalStore()
  setLoginUserId(1)
  sent = []
  vi.spyOn(socket, 'send').mockImplementation((message) => {
    const { user_log, assistant_log } = (message as ChatMessage).toJson() as Record<string, Record<string, unknown>>
    // The uuid shows whether a repeated question still asks for the same row. Questions here hold
    // no blanks, because the tests of first questions split at the blank.
    sent.push(`${user_log!.context} ${assistant_log!.uuid}`)
    return { token: sent.length, request: '', body: '' }
  })
  vi.spyOn(socket, 'addListenerToken').mockImplementation((token, hear) => {
    // Each message replaces the listener of the one before, so an error must be given before the
    // next question goes out.
    fail = (payload) => hear({ token, payload } as WebSocketResponse)
    return () => {}
  })
})

afterEach(() => setClock())

const write = (answer: DbChatLogs, context: string, isEnd = false) =>
  socket.notifyListeners(Object.assign(new ChatReceiveTypingMsg(), { chatLogUuid: answer.uuid, context, isEnd }))

const stored = () => dbChatLogs.where().sort('createdAt').values('context')

test('an answer grows in its row until the server’s takes its place, however fast this phone’s clock is', async () => {
  const { answer } = await ask('今天吃什么', chat)
  for (const piece of ['吃', '面']) write(answer, piece)
  expect(answer.typingText).toBe('吃面')
  // The time in the year 2000 is far behind this phone's, yet the server's row must win.
  const fromServer = { ...answer.toJson(), id: 3, local_id: null, context: '吃面条吧', updated_at: '2000-01-01 08:00:00' }
  await updateIncrementalItemState(DbChatLogs.fromJson(fromServer))
  expect(answer).toMatchObject({ context: '吃面条吧', remoteId: 3 })
  // The end of the stream comes after the server's row here; its text must not replace what that
  // row brought.
  write(answer, '吃面', true)
  await vi.waitFor(async () => expect(await stored()).toEqual(['今天吃什么', '吃面条吧']))
})

test('what has come whole stands there without the server’s row', async () => {
  const { answer } = await ask('今天吃什么', chat)
  write(answer, '吃面条吧', true)
  await vi.waitFor(async () => expect(await stored()).toEqual(['今天吃什么', '吃面条吧']))
})

test('a question that the link has lost is sent again as it was; where the answer breaks off what was said stays, with the reason', async () => {
  const lost = await ask('今天吃什么', chat)
  // This counts as a lost link, not as a refusal, so the row stays empty and awaited.
  fail(new WebSocketErrorResponse({ error: 'Network connection failed' }))
  const refused = await ask('你是谁', chat)
  write(refused.answer, '我是')
  // The refusal moves the typed text into the context. The search for unanswered rows wants an
  // empty one, so only the lost question goes out below.
  await fail(WebSocketErrorResponse.fromJson({ error: '今天已经问了很多' }))
  expect(refused.answer).toMatchObject({ isAwaited: false, context: '我是', error: '今天已经问了很多' })
  await sendUnanswered()
  expect(sent.slice(2)).toEqual([`今天吃什么 ${lost.answer.uuid}`])
  await askAgain(refused.answer)
  expect(sent.slice(3)).toEqual([`你是谁 ${refused.answer.uuid}`])
  expect(refused.answer.isAwaited).toBe(true)
})

test('neither a clock that was set back nor two questions at once mix up a talk', async () => {
  setClock(new ManualClock('2024-03-05T09:00'))
  await ask('早上好', chat)
  setClock(new ManualClock('2024-03-05T08:00'))
  // The first turn holds 09:00:00.000 and .001. With the clock at 08:00 the next question gets
  // .002 and its answer .003, the last ones .004 and .005. Storing one turn after the other keeps
  // both questions from reading the same last time.
  await Promise.all([ask('你在吗', chat), ask('吃了吗', chat)])
  expect(await stored()).toEqual(['早上好', '', '你在吗', '', '吃了吗', ''])
})

describe('a first question', () => {
  const questions = { ...chat, chatType: ChatType.qa, chatSessionId: 0 }
  const asked = () => sent.map((message) => message.split(' ')[0])
  const open = (remoteId: number) => {
    const session = DbChatSession.of({ remoteId, uuid: remoteId, calendarUuid: 5 })
    return socket.notifyListeners(Object.assign(new ChatSessionResponse(), { session }))
  }
  let first: DbChatLogs
  let next: DbChatLogs

  beforeEach(async () => {
    // Two questions within one instant.
    setClock(new ManualClock('2024-03-05T09:00'))
    first = (await ask('什么时候去了公园', questions)).answer
    next = (await ask('和谁', questions)).answer
  })

  test('opens the conversation that the next ones join, also after the link was lost', async () => {
    await sendUnanswered()
    expect(asked()).toEqual(['什么时候去了公园', '什么时候去了公园'])
    // Not awaited, so that the session opens while this question is still being stored. It noted
    // the opener beforehand and therefore joins session 9 instead of opening another.
    const last = ask('几点', questions)
    open(9)
    await vi.waitFor(() => expect(asked().slice(2).sort()).toEqual(['几点', '和谁']))
    // Another one, while the first answer is still being written.
    open(10)
    const answers = [first, next, (await last).answer]
    expect(answers.map(({ chatSessionId }) => chatSessionId)).toEqual([9, 9, 9])
  })

  test('of somebody who has logged out joins no conversation of the next user', async () => {
    stopHearing()
    setLoginUserId(2)
    // The opener in the map belongs to user 1, so this question opens a conversation itself. The
    // listener of user 1 is closed and leaves his four rows at 0.
    const other = await ask('去哪儿玩', questions)
    open(9)
    await vi.waitFor(() => expect(other.answer.chatSessionId).toBe(9))
    expect(await dbChatLogs.where({ ownerId: 1 }).values('chatSessionId')).toEqual([0, 0, 0, 0])
  })

  test('that is refused lets the next one open it', async () => {
    // Only the first question has gone out, so the error is its own. It settles the wait, and the
    // second, finding no opener any more, becomes one.
    await fail(WebSocketErrorResponse.fromJson({ error: '今天已经问了很多' }))
    await vi.waitFor(() => expect(asked()).toEqual(['什么时候去了公园', '和谁']))
  })
})
