import type { JsonMap } from '#app/base/json.ts'
import { documentIn } from '#app/data/document/document.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'

/** What people write into one row: a text, a column of its own, and two values that lie in one JSON object. */
export const fields = ['word', 'place', 'amount', 'content'] as const
export type Field = (typeof fields)[number]

/** What a person sees of a row, and when it was written. */
export interface Version {
  uuid: number
  updatedAt: string
  isDelete: boolean
  word?: string
  written: Partial<Record<Field, string>>
  photos: string[]
  /** Of the page that several people write. */
  lines: string[]
  /** Everything that all phones must agree on. */
  shared: JsonMap
}

/** The word is an attribute; in a published record it is a line of what that says. */
export function write(row: SyncDbInterface, text: string, field: Field = 'word') {
  const isInBottle = field === 'amount' || field === 'content'
  if (isInBottle) writeBottle(row as DbTags, { [field]: text })
  else if (field === 'place') Object.assign(row, { [placeOf(row)]: text })
  else (row as DbTags).setAttr('word', text)
}

/** One begins the page, another one ends it. */
export function writeLine(row: SyncDbInterface, line: string, isFirst: boolean) {
  const page = JSON.stringify([{ insert: `${addLine(linesIn(row), line, isFirst).join('\n')}\n` }])
  if (row instanceof DbMenstruation) row.mergeDataString({ page })
  else (row as DbTags).setAttr('page', page)
}

const addLine = (lines: string[], line: string, isFirst: boolean) => (isFirst ? [line, ...lines] : [...lines, line])

/** What becomes of a published record's text when its word is another one. */
export const withWord = (say: string, word: string) =>
  say.split('\n').map((line) => (isWord(line) ? word : line)).join('\n')

/** The same when somebody adds a line; its number is no sum, or the account book would have another payment. */
export const withLine = (say: string, line: string, isFirst: boolean) =>
  addLine(say.split('\n'), line.replace('元', ''), isFirst).join('\n')

const isWord = (line: string) => /^(word|whisper|secret) /.test(line)

function linesIn(row: SyncDbInterface) {
  if (isSaid(row)) return row.say.split('\n').filter((line) => line && !isWord(line))
  return documentIn(mapOf(row).page)!.flatMap(({ insert }) => String(insert).split('\n')).filter(Boolean)
}

const mapOf = (row: SyncDbInterface) => (row instanceof DbMenstruation ? row.data : (row as DbTags).attrMap)

const placeOf = (row: SyncDbInterface) => ['locationName', 'icon', 'cover', 'prompt', 'windowType', 'status'].find((name) => name in row)!

function writeBottle(row: DbMenstruation | DbTags, bottle: JsonMap) {
  if (row instanceof DbMenstruation) row.mergeDataString({ bottle })
  else row.setAttr('bottle', { ...row.getAttr<JsonMap>('bottle'), ...bottle })
}

/** Each phone has its own. */
const ownKeys = ['local_id', 'error', 'is_permanent_sync']

export function read(row: SyncDbInterface): Version {
  const shared = Object.fromEntries(Object.entries(row.toJson()).filter(([key]) => !ownKeys.includes(key)))
  const { uuid, isDelete } = row
  const photos = isSaid(row) ? row.voiceRecordContext.images : []
  const written = writtenIn(row)
  return { uuid, updatedAt: row.updatedAt!, isDelete, word: written.word, written, photos, lines: linesIn(row), shared }
}

export const isSaid = (row: SyncDbInterface): row is DbMenstruation => row instanceof DbMenstruation && row.isVoiceRecord()

function writtenIn(row: SyncDbInterface): Version['written'] {
  const map = (row as DbTags).attrMap
  const { bottle } = row instanceof DbMenstruation ? row.data : map
  const word = isSaid(row) ? row.say.split('\n').filter(isWord).join() || undefined : map.word
  const place = row[placeOf(row) as keyof SyncDbInterface]
  return { word, place, ...(bottle as object) } as Version['written']
}
