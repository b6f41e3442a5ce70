import { reading, refuseUnless } from '../refusal.ts'
import type { Connection } from '../socket/connection.ts'
import { mindFor } from './mind.ts'
import { writing } from './pieces.ts'

/** A diary comes as the JSON of its operations, a record as plain text. */
interface Wish {
  type: 'diary' | 'voice_record'
  text: string
  current_text: string
  is_full_optimize: boolean
  /** One of those that the phone offers, and what the writer adds to it. */
  change_requirement?: string
  optimize_text_prompt?: string | null
  /** Of what is private. */
  storage_mode?: string
}

interface Operation {
  insert: unknown
}

interface Asked {
  token: number
  calendarId: number
}

/** Answers piece by piece with the request's token; the last one holds what may be taken. All that isn't words stays. */
export async function rework(connection: Connection, wish: Wish, { token, calendarId }: Asked) {
  const { server, userId } = connection
  server.tries.countTexts(userId, String(wish.text).length)
  const { type, text, current_text, is_full_optimize, change_requirement, optimize_text_prompt, storage_mode: mode } = wish
  const operations = type === 'diary' ? readOperations(is_full_optimize ? text : current_text) : [{ insert: text }]
  refuseUnless(operations.some(hasWords), '没有可以润色的文字')
  const tell = (text: string, is_end: boolean) =>
    connection.send({ response: 'ResponseDiaryCompletions', token, data: { text, is_end, is_json_format: is_end } })
  const boundary = boundaries.find((sign) => !operations.some(({ insert }) => String(insert).includes(sign))) ?? boundaries[0]!
  const draft = { text: toText(operations, boundary), boundary, wish: [change_requirement, optimize_text_prompt].filter(Boolean).join('，') }
  let answer = ''
  for await (const piece of writing(server.world, mindFor(connection, { mode, calendarId }).polish(connection, draft))) {
    tell(piece.replaceAll(boundary, ''), false)
    answer += piece
  }
  // Whoever says himself what he wants may want it short.
  refuseUnless(optimize_text_prompt || answer.trim().length >= leastOf(draft.text), unfinished)
  const taken = replaceWords(operations, answer.split(boundary))
  tell(JSON.stringify(type === 'diary' ? taken : { optimize_text: taken[0]!.insert }), true)
}

/** Letters without which something is missing: a few sentences can become half as long, but nobody reads a long text again. */
const leastOf = ({ length }: string) => (length > 500 ? 0.8 : 0.5) * length

const unfinished = '叶叶这次没有写出来，请换一个'

/** One of them stands where a picture is, or the format changes. */
const boundaries = ['¶', '§', '◆', '※', '▧']

const hasWords = ({ insert }: Operation) => typeof insert === 'string' && insert.trim() !== ''

/** With a boundary between the words of one operation and the next. */
const toText = (operations: Operation[], boundary: string) =>
  operations
    .map((operation) => (hasWords(operation) ? boundary : '') + (typeof operation.insert === 'string' ? operation.insert : ''))
    .join('')
    .replace(boundary, '')
    .trim()

/** Each text takes the place of the words that it was made of; spaces and line ends around them stay. */
function replaceWords(operations: Operation[], texts: string[]) {
  refuseUnless(texts.length === operations.filter(hasWords).length && texts.some((text) => text.trim()), unfinished)
  const left = [...texts]
  return operations
    .map((operation) => {
      if (!hasWords(operation)) return operation
      return { ...operation, insert: String(operation.insert).replace(/\S(?:[^]*\S)?/, () => left.shift()!.trim()) }
    })
    .filter(({ insert }) => insert !== '')
}

function readOperations(json: string): Operation[] {
  const operations: unknown = reading(() => JSON.parse(json))
  const isDocument = Array.isArray(operations) && operations.every((it) => Object(it).insert !== undefined)
  refuseUnless(isDocument, '无法识别的请求')
  return operations
}
