import { complete } from '../calendars/new-rows.ts'
import { listedCharacters, messagesOfTalk, talksOfUser } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author } from '../server.ts'
import { saveRow } from '../sync/save-row.ts'
import { fromStored, type Row, rowAt, rowWithId } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { fromEpoch, isWallTime, justAfter } from '../time.ts'
import type { World } from '../world.ts'
import { isPrivatePlace, mindFor, type Place } from './mind.ts'
import { personaId } from './persona.ts'
import { excerptOf } from './words.ts'

/** Conversations and their messages are rows of their user alone. */
const [sessions, messages] = ['DbChatSession', 'DbChatLogs']

/** The calendar in which the user talks. */
export type Home = Pick<Row, 'id' | 'uuid'>

interface Opening {
  title: string
  /** That of the first question, which may be sent again before its phone knows the session. */
  uuid?: number
  calendar?: Home
  isQuestion?: boolean
}

export const openSession = (author: Author, { title, uuid, calendar, isQuestion = false }: Opening) =>
  saveOwn(author, sessions, {
    ...homeOf(calendar),
    uuid,
    user_id: author.userId,
    title: excerptOf(title),
    attribute: '{}',
    chat_type: isQuestion ? 'qa' : 'live',
    index_words: isQuestion ? ['-qa-'] : [],
    prompt_id: personaId,
    status: 'normal',
  })

export function sessionWithId({ server, userId }: Author, id: number): Row {
  const row = rowWithId(server, id)
  const isOwn = row?.kind === sessions && row.ownerId === userId && !row.version.is_delete
  refuseUnless(isOwn, '没有找到这个对话')
  return row
}

export const sessionsOf = ({ server, userId }: Author) =>
  server.database.sql.all`SELECT * FROM rows WHERE kind = ${sessions} AND calendar_id = 0 AND owner_id = ${userId}
    AND NOT content ->> 'is_delete' ORDER BY id DESC LIMIT ${talksOfUser}`.map(fromStored)

/** The newest first. */
export const messagesOf = ({ server, userId }: Author, sessionId: number, most = messagesOfTalk) =>
  server.database.sql.all`SELECT * FROM rows WHERE kind = 'DbChatLogs' AND owner_id = ${userId}
    AND content ->> 'chat_session_id' = ${sessionId} AND NOT content ->> 'is_delete'
    ORDER BY content ->> 'created_at' DESC, id DESC LIMIT ${most}`.map(fromStored)

const ownRow = ({ server, userId }: Author, kind: string, uuid: number) =>
  rowAt(server, kind, { uuid }, { calendarId: 0, ownerId: userId })

export const messageWithUuid = (author: Author, uuid: number) => ownRow(author, messages, uuid)

export const sessionWithUuid = (author: Author, uuid: number) => ownRow(author, sessions, uuid)

export function checkQuestion(text: unknown) {
  refuseUnless(typeof text === 'string' && text.trim(), '请先写下问题')
  // Its row, which holds more than that, must not be too long to come back, should the server lose it.
  refuseUnless(JSON.stringify(text).length < listedCharacters - 1000, '问题过长')
}

const rememberedMessages = 10
const rememberedLetters = 1000
const saidInPrivate = '{"isPrivate":true}'

/** What 叶叶 answers, who remembers the last turns and looks into the records. */
export async function* reply(author: Author, question: string, { sessionId, ...place }: Place & { sessionId: number }) {
  const { calendarId } = place
  const last = messagesOf(author, sessionId, rememberedMessages).toReversed()
  // What was said in another calendar may be private, or here when it was.
  const maySay = ({ version }: Row) => version.attr !== saidInPrivate || isPrivatePlace(author, place)
  const here = last.filter((row) => Number(row.version.calendar_id) === (calendarId ?? 0) && maySay(row))
  const earlier = here.map(({ version: { role, context } }) => ({
    role: role === 'user' ? ('user' as const) : ('assistant' as const),
    content: String(context).slice(0, rememberedLetters),
  }))
  yield* mindFor(author, place).talk(author, { question, earlier, calendarId })
}

/** A message as a phone has stored it; one that comes over HTTP has neither uuid nor times. */
export interface Sent {
  context: string
  uuid?: number
  created_at?: unknown
  updated_at?: unknown
}

export type Turn = readonly [question: Row, answer: Row]

/** Turns that are being answered, by user and question. */
const underway = new Map<string, Promise<Turn>>()

/** Whoever asks once more, as the line broke or he didn't want to wait, gets the same answer. */
export function answerOnce({ userId }: Author, question: number, answer: () => Promise<Turn>) {
  const key = `${userId} ${question}`
  return underway.getOrInsertComputed(key, () => answer().finally(() => underway.delete(key)))
}

interface Said {
  sessionId: number
  calendar?: Home
  mode?: Place['mode']
  question: Sent
  answer: Sent
}

export function keepTurn(author: Author, { sessionId, calendar, mode, question, answer }: Said): Turn {
  const attr = isPrivatePlace(author, { mode, calendarId: calendar?.id }) ? saidInPrivate : ''
  const common = { ...homeOf(calendar), chat_session_id: sessionId, bot_profile_id: personaId, attr }
  const asked = saveMessage(author, question, { ...common, role: 'user', user_id: author.userId })
  // No user is named: the persona's number may be somebody's.
  const sent = { created_at: justAfter(String(asked.version.created_at)), ...answer }
  return [asked, saveMessage(author, sent, { ...common, role: 'assistant', user_id: 0 })]
}

function saveMessage(author: Author, { context, uuid, created_at, updated_at }: Sent, values: Record<string, unknown>) {
  const { world } = author.server
  const times = { updated_at: timeAfter(world, updated_at), ...(isWallTime(created_at) && { created_at }) }
  return saveOwn(author, messages, { ...values, ...times, uuid, context, status: 'normal', stop: [] })
}

/** Later than what the phone has, however fast its clock is. */
function timeAfter(world: World, sent: unknown) {
  const now = fromEpoch(world.now())
  return isWallTime(sent) && sent >= now ? justAfter(sent) : now
}

const homeOf = (calendar?: Home) => ({ calendar_id: calendar?.id ?? 0, calendar_uuid: calendar?.uuid ?? 0 })

function saveOwn({ server, userId }: Author, kind: string, row: Record<string, unknown>): Row {
  const version: Version = complete(server.world, row)
  const [uuid, editedAt] = [Number(version.uuid), version.updated_at]
  return saveRow(server, { id: 0, kind, uuid, calendarId: 0, ownerId: userId, editedAt, version })
}
