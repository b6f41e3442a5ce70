import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { toWire } from '../sync/rows.ts'
import { keepTurn, messagesOf, openSession, reply, sessionsOf, sessionWithId } from './conversations.ts'
import { prompts } from './prompts.ts'

/** "null" stands for none. */
const idIn = (text: string | undefined) => Number(text) || 0

export const getPrompts = () => prompts

export const getSessions = (call: Call) => sessionsOf(call).map(toWire)

export function getMessages(call: Call) {
  const session = sessionWithId(call, idIn(call.params.chat_session_id))
  return messagesOf(call, session.id).map(toWire)
}

/** The phone shows the question already. */
export async function ask(call: Call) {
  const { server, userId, device, params } = call
  const { chat_message: context = '', chat_session_id } = params
  refuseUnless(context.trim(), '请先写下问题')
  server.tries.countTexts(userId, context.length)
  const sessionId = idIn(chat_session_id)
  const answer = { context: (await Array.fromAsync(reply(call, context, { sessionId: sessionId || undefined }))).join('') }
  refuseUnless(call.isLoggedIn(), '登录已过期，请重新登录')
  return commit(server, device.id, () => {
    const session = sessionId ? sessionWithId(call, sessionId) : openSession(call, { title: context })
    return [toWire(keepTurn(call, { sessionId: session.id, question: { context }, answer })[1])]
  })
}

/** Makes the first message of what was filled in. */
export function fillIn({ params }: Call) {
  const prompt = prompts.find(({ id }) => id === idIn(params.prompt_id))
  refuseUnless(prompt, '没有找到这个提示词')
  const values = Object(reading(() => JSON.parse(params.value ?? '{}'))) as Record<string, unknown>
  const answers = prompt.options.flatMap(({ from_identify, form_title }) => {
    const value = String(values[from_identify] ?? '').trim()
    return value ? `${form_title}：${value}` : []
  })
  return { msg: [prompt.title, ...answers].join('\n') }
}
