import { reading, refuseUnless } from '../refusal.ts'
import type { Connection } from '../socket/connection.ts'
import { writing } from './pieces.ts'

/** A diary comes as the JSON of its operations, a record as plain text. */
interface Wish {
  type: 'diary' | 'voice_record'
  text: string
  current_text: string
  is_full_optimize: boolean
}

interface Operation {
  insert: unknown
}

const remark = '（测试润色：没有连接智能服务）'

/** Answers piece by piece with the request's token; the last one holds what may be taken. */
export async function rework(connection: Connection, wish: Wish, token: number) {
  connection.server.tries.countTexts(connection.userId, String(wish.text).length)
  const { shown, taken } = wish.type === 'diary' ? reworkDiary(wish) : reworkText(wish)
  const tell = (text: string, is_end: boolean) =>
    connection.send({ response: 'ResponseDiaryCompletions', token, data: { text, is_end, is_json_format: is_end } })
  for await (const piece of writing(connection.server.world, shown)) tell(piece, false)
  tell(JSON.stringify(taken), true)
}

function reworkText({ text }: Wish) {
  refuseUnless(typeof text === 'string' && text.trim(), '没有可以润色的文字')
  const shown = withRemark(text)
  return { shown, taken: { optimize_text: shown } }
}

/** All that isn't text stays, and so do the attributes. */
function reworkDiary({ text, current_text, is_full_optimize }: Wish) {
  const operations = readOperations(is_full_optimize ? text : current_text)
  const last = operations.findLastIndex(({ insert }) => typeof insert === 'string' && insert.trim())
  refuseUnless(last >= 0, '没有可以润色的文字')
  const taken = operations.with(last, { ...operations[last], insert: withRemark(String(operations[last]!.insert)) })
  return { shown: taken.map(({ insert }) => (typeof insert === 'string' ? insert : '')).join(''), taken }
}

function readOperations(json: string): Operation[] {
  const operations: unknown = reading(() => JSON.parse(json))
  const isDocument = Array.isArray(operations) && operations.every((it) => Object(it).insert !== undefined)
  refuseUnless(isDocument, '无法识别的请求')
  return operations
}

/** Before the line's end, and once, however often the text is reworked. */
function withRemark(text: string) {
  const said = text.replaceAll(remark, '')
  const length = said.trimEnd().length
  return said.slice(0, length) + remark + said.slice(length)
}
