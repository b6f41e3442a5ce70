import { Lifetime } from '#app/base/lifetime.ts'
import { getUserId } from '#app/base/login.ts'
import { add, now } from '#app/base/time.ts'
import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbChatLogs, dbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { ChatType } from '#app/data/chat/db-chat-session.ts'
import { keepAnswer } from '#app/data/chat/keep-answer.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { saveAll } from '#app/store/row.ts'
import { findConversation, openingIn, type Turn } from './first-question.ts'
import { ChatMessage, ChatReceiveTypingMsg } from './messages/chat.ts'

/** Where something is said. */
export interface Chat {
  chatType: ChatType
  calendarUuid: number
  /** The server's id; 0 as long as there is no session. */
  chatSessionId: number
  /** The persona's id; 0 leaves it to the server. */
  botProfileId: number
}

/** Stores what the user says, and room for its answer, before both go out. The answer comes into that row by itself. */
export async function ask(context: string, chat: Chat, { isWelcome = false, question = new DbChatLogs() } = {}): Promise<Turn> {
  // Its conversation may be there before this is stored.
  const first = openingIn(chat.calendarUuid)
  const common = { ...chat, ownerId: getUserId(), isPermanentSync: true }
  const userId = chat.chatType === ChatType.qa ? getUserId() : 0
  Object.assign(question, { ...common, role: 'user', context, userId })
  const answer = DbChatLogs.of({ ...common, role: 'assistant', userId: chat.botProfileId })
  const stored = lastAsked.then(() => store({ question, answer }))
  lastAsked = stored.catch(() => {})
  await stored
  void send({ question, answer }, { isWelcome, first })
  return { question, answer }
}

/** What is asked next waits for it: each turn has a later time than the one before. */
let lastAsked: Promise<unknown> = Promise.resolve()

async function store({ question, answer }: Turn) {
  question.createdAt = await timeAfterLast(answer)
  // Before whatever is said next.
  answer.createdAt = add(question.createdAt, { milliseconds: 1 })
  await saveAll([question, answer])
}

/** The clock may have been set back since, or the traveller have gone west. */
async function timeAfterLast({ chatSessionId, calendarUuid, ownerId }: DbChatLogs) {
  const said = dbChatLogs.where({ chatSessionId, calendarUuid, ownerId })
  const [last, time] = [await said.sort('-createdAt').first(), now()]
  return last?.createdAt && last.createdAt >= time ? add(last.createdAt, { milliseconds: 1 }) : time
}

/** By the uuid of the answer. */
const underway = new Map<number, Lifetime>()

/** What is told from now on is for the next user of this phone. Open questions go out again when theirs is back. */
export function stopHearing() {
  for (const life of underway.values()) life.close()
  underway.clear()
}

interface Sending {
  isWelcome?: boolean
  first?: DbChatLogs
}

async function send({ question, answer }: Turn, { isWelcome, first }: Sending = {}) {
  const { chatType, calendarUuid, uuid } = answer
  const socket = WebSocketController.businessInstance
  const life = new Lifetime()
  underway.get(uuid)?.close()
  underway.set(uuid, life)
  if (chatType === ChatType.qa && !answer.chatSessionId) await findConversation({ question, answer }, life, first)
  if (underway.get(uuid) !== life) return
  const { botProfileId, chatSessionId } = answer
  life.own(socket.addListener(ChatReceiveTypingMsg, hearPieces(answer)))
  const roleId = chatType === ChatType.qa ? 0 : botProfileId
  const calendar = getCalendar(calendarUuid)
  const said = { userLog: question, assistantLog: answer, storageMode: calendar?.getStorageModel() }
  const message = new ChatMessage({ roleId, ...said, isWelcome, chatSessionId, chatType })
  const { token } = socket.send(message, { calendarId: calendar?.remoteId })
  life.own(socket.addListenerToken(token, ({ payload }) => {
    if (payload instanceof WebSocketErrorResponse && payload.isRefusal) return refuse(answer, payload)
  }))
}

function end({ uuid }: DbChatLogs) {
  underway.get(uuid)?.close()
  underway.delete(uuid)
}

/** An answer that comes once more from its beginning takes nothing back. */
function hearPieces(answer: DbChatLogs) {
  let text = ''
  return ({ chatLogUuid, context, isEnd }: ChatReceiveTypingMsg) => {
    if (chatLogUuid !== answer.uuid) return
    text = isEnd ? context : text + context
    if (isEnd || text.length > (answer.typingText?.length ?? 0)) answer.typingText = text
    if (!isEnd) return
    end(answer)
    return keepAnswer({ uuid: answer.uuid, context })
  }
}

/** What was said before it broke off stays. */
async function refuse(answer: DbChatLogs, { error }: WebSocketErrorResponse) {
  end(answer)
  await Object.assign(answer, { isError: true, error, context: answer.typingText ?? '' }).save()
}

/** Sends again what nobody has answered. */
export async function sendUnanswered() {
  const open = dbChatLogs.where({ isSync: false, ownerId: getUserId(), role: 'assistant', context: '', isDelete: false })
  for (const answer of await open.sort('createdAt').find()) if (answer.isAwaited) await sendAgain(answer)
}

/** What was refused once may be granted now. */
export async function askAgain(answer: DbChatLogs) {
  await Object.assign(answer, { isError: false, error: undefined, context: '', typingText: undefined }).save()
  await sendAgain(answer)
}

/** The server answers a uuid once. */
async function sendAgain(answer: DbChatLogs) {
  const question = await questionOf(answer)
  if (question) void send({ question, answer })
}

const questionOf = ({ chatType, chatSessionId, calendarUuid, ownerId, createdAt }: DbChatLogs) =>
  dbChatLogs
    .where({ role: 'user', chatType, chatSessionId, calendarUuid, ownerId }, (log) => log.createdAt.below(createdAt!))
    .sort('-createdAt')
    .first()
