/*
 * Answers the calls about prompts, chat sessions and their messages. A question is known by its
 * uuid: if its answer is stored, that one is returned, otherwise `answerOnce` runs the turn. The
 * turn gathers the model's whole answer first and only then stores question and answer in one
 * commit, so a failure on the way leaves no half turn behind. `fillIn` only composes a text from a
 * prompt's form and asks nothing.
 */
import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { toWire } from '../sync/rows.ts'
import { newUuid } from '../world.ts'
import {
  answerOnce,
  checkQuestion,
  keepTurn,
  messagesOf,
  messageWithUuid,
  openSession,
  reply,
  sessionsOf,
  sessionWithId,
} from './conversations.ts'
import { prompts } from './prompts.ts'

/** "null" stands for none. */
const idIn = (text: string | undefined) => Number(text) || 0

export const getPrompts = () => prompts

export const getSessions = (call: Call) => sessionsOf(call).map(toWire)

export function getMessages(call: Call) {
  const session = sessionWithId(call, idIn(call.params.chat_session_id))
  return messagesOf(call, session.id).map(toWire)
}

/** The phone shows the question already. It may ask again with the same uuid, whatever became of the first call. */
export async function ask(call: Call) {
  const uuid = idIn(call.params.question_uuid) || newUuid(call.server.world)
  const answer = answerTo(call, uuid) ?? (await answerOnce(call, uuid, () => answerTurn(call, uuid)))[1]
  return [toWire(answer)]
}

/**
 * The entry just before the question in its log counts as its answer. A question at index 0 leads
 * to log[-1] and an unknown one to log[-2], both undefined, so the caller asks the model.
 */
function answerTo(call: Call, uuid: number) {
  const question = messageWithUuid(call, uuid)
  const log = question ? messagesOf(call, Number(question.version.chat_session_id)) : []
  return log[log.findIndex(({ id }) => id === question?.id) - 1]
}

async function answerTurn(call: Call, uuid: number) {
  const { server, userId, device, params } = call
  const { chat_message: context = '', chat_session_id } = params
  checkQuestion(context)
  // Counted before the model is asked, so failed turns count as well.
  server.tries.countTexts(userId, context.length)
  const sessionId = idIn(chat_session_id)
  const answer = { context: (await Array.fromAsync(reply(call, context, { sessionId }))).join('') }
  // The login may have ended while the model was writing, so it is checked again before anything
  // is stored.
  refuseUnless(call.isLoggedIn(), '登录已过期，请重新登录')
  return commit(server, device.id, () => {
    // The session is looked up inside the commit, after the wait. Without an id a new one is
    // opened only now, titled with the question.
    const session = sessionId ? sessionWithId(call, sessionId) : openSession(call, { title: context })
    return keepTurn(call, { sessionId: session.id, question: { context, uuid }, answer })
  })
}

/** Makes the first message of what was filled in. */
export function fillIn({ params }: Call) {
  const prompt = prompts.find(({ id }) => id === idIn(params.prompt_id))
  refuseUnless(prompt, '没有找到这个提示词')
  // `Object` turns a JSON null into an empty object, so the lookups below find nothing instead of
  // failing.
  const values = Object(reading(() => JSON.parse(params.value ?? '{}'))) as Record<string, unknown>
  // Fields left blank are skipped; with none filled in, the message is the title alone.
  const answers = prompt.options.flatMap(({ from_identify, form_title }) => {
    const value = String(values[from_identify] ?? '').trim()
    return value ? `${form_title}：${value}` : []
  })
  return { msg: [prompt.title, ...answers].join('\n') }
}
