import { traceOf } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { longestPiece } from '../turns.ts'
import type { World } from '../world.ts'
import { type AskedCalendar, askedCalendars } from './asked-calendars.ts'
import { familyOf } from './family.ts'
import { mindFor, type Said } from './mind.ts'
import type { Day } from './reading/findings.ts'
import { isAboutChild } from './reading/people.ts'
import { readRecord } from './record-text.ts'
import { keywordsOf } from './words.ts'

const fewRecords = 3
const fewWords = 3
const manyRecords = 50

/** Words that ask, and say nothing of what is asked for. */
const asking = new Set(
  (
    '什么时候 多少 多少钱 几次 一次 怎样 哪儿 哪些 哪天 上次 上周 这周 ' +
    '我有 我想 一想 都在 关于 关注 话题 主要 提到 写过 做过 记录 记录过 告诉 叶叶 你好'
  ).split(' '),
)

export interface Recollection {
  /** What was asked for. */
  words: string[]
  /** The first of them that anything says; '' if these are just the latest records. */
  about: string
  /** The latest that say the word, in turn with the latest of children whom it may mean. */
  records: Found[]
}

/** Looks into the records of the calendars that the question is about. */
export async function recollect(author: Author, asked: Pick<Said, 'question' | 'calendarId'>, limit = fewRecords): Promise<Recollection> {
  const { calendars, names } = askedCalendars(author, asked)
  const words = keywordsOf(asked.question, 10, names)
    .filter((word) => !asking.has(word) && !names.includes(word))
    // 宝宝体检怎么样？ is about the examination.
    .sort((one, other) => Number(isAboutChild(one)) - Number(isAboutChild(other)))
    .slice(0, fewWords)
  for (const word of words.length ? words : ['']) {
    const records = await findRecords(author, word, { calendars, names, limit })
    // In a child's calendar all is about 宝宝, whether it says so or not. But 孩子王 is a shop: there the word counts.
    const children = isAboutChild(word) ? calendars.filter(({ child }) => child) : []
    const others = await findRecords(author, '', { calendars: children, names, limit })
    const found = new Map<string, Found>()
    // In turn, or what often says 宝宝 would leave no room for what a child's calendar told last.
    for (let at = 0; at < limit; at++)
      for (const one of [records[at], others[at]]) if (one) found.set(one.date + one.child + one.text, one)
    if (found.size) return { words, about: word || names.join('、'), records: [...found.values()] }
  }
  return { words, about: '', records: [] }
}

/** Questions that `recollect` can answer. */
export async function suggestQuestions(author: Author, calendarId: number) {
  const records = await findRecords(author, '', { ...askedCalendars(author, { question: '', calendarId }), limit: manyRecords })
  const { children } = familyOf(author.server, calendarId)
  const keywords = keywordsOf(records.map(({ text }) => text).join('\n'), 4, children)
  return {
    text: mindFor(author, { calendarId }).invitation,
    questions: keywords.slice(0, 3).map((word) => `我什么时候提到过「${word}」？`),
    keywords,
  }
}

export interface Found {
  date: string
  text: string
  /** In whose calendar it stands, if that is a child's. */
  child?: string
}

interface Search {
  calendars: AskedCalendar[]
  /** Of the children that the question is about: elsewhere than in their calendars only what speaks of them counts. */
  names: string[]
  limit: number
}

/** The latest in which the word stands; every text holds ''. */
async function findRecords(author: Author, word: string, { calendars, names, limit }: Search) {
  const found: Found[] = []
  for (const { id, child, isNamed } of calendars) {
    const own: Found[] = []
    const isMeant = (text: string) => isNamed || !names.length || names.some((name) => text.includes(name)) || isAboutChild(text)
    const take = (record: Version, date: string) => {
      const text = textWith(word, record)
      if (text && isMeant(text)) own.push({ date, text, child })
      return own.length === limit
    }
    await lookThrough(author, id, { word, take })
    found.push(...own)
  }
  return found.sort(latestFirst).slice(0, limit)
}

export const latestFirst = (one: Found, other: Found) => (one.date > other.date ? -1 : 1)

interface Looking {
  /** Only records with these letters are read. */
  word?: string
  from?: Day
  to?: Day
  /** Answers whether that is enough. */
  take(record: Version, date: string): boolean | void
}

/** Reads the records of a calendar that weren't deleted, the latest first. */
export async function lookThrough({ server, userId }: Author, calendarId: number, looking: Looking) {
  let place: Place | undefined = { date: `${looking.to ?? ''}~`, id: 0 }
  while (place) {
    await server.turns.take(userId)
    const last: Place = place
    // What fails in a transaction fails for nobody else.
    place = server.database.transaction(() => readOlder(server, calendarId, last, looking))
  }
}

/** Where a record stands among those of its calendar. */
type Place = Pick<Found, 'date'> & { id: number }

/** Reads older records for as long as a turn may last, and says where it stopped; nothing at the end. */
function readOlder({ database: { sql }, world }: Server, calendarId: number, { date, id }: Place, { word = '', from = '', take }: Looking) {
  const records = sql.iterate`SELECT id, coalesce(content ->> 'event_date', content ->> 'created_at', '') AS date,
    iif(instr(content, ${word}), content, NULL) AS record FROM rows
    WHERE kind = 'DbMenstruation' AND calendar_id = ${calendarId}
    AND coalesce(content ->> 'event_date', content ->> 'created_at', '') BETWEEN ${from} AND ${date}
    AND (coalesce(content ->> 'event_date', content ->> 'created_at', '') < ${date} OR id < ${id})
    ORDER BY date DESC, id DESC`
  const end = world.steady() + longestPiece
  for (const { id, date, record } of records) {
    const version: Version | undefined = record ? JSON.parse(String(record)) : undefined
    if (version && !version.is_delete && isEnough(() => take(version, String(date)), world)) return undefined
    if (world.steady() > end) return { date: String(date), id: Number(id) }
  }
  return undefined
}

/** A record that can't be read says nothing; the others do. */
function isEnough(take: () => boolean | void, world: World) {
  try {
    return take()
  } catch (error) {
    world.log(`looking into a record failed: ${traceOf(error)}`)
    return false
  }
}

export function textWith(word: string, record: Version) {
  const { say, tags } = readRecord(record)
  const { form_name, reserved_number_fields3: yuan } = record
  // What was spent on it is what one asks for.
  const sum = String(form_name).startsWith('accounting_') && Number(yuan) ? [`${yuan}元`] : []
  return [say, ...tags].some((text) => text.includes(word)) ? say || [...tags, ...sum].join('、') : ''
}

export function dayOf({ date }: Found) {
  const [year, month, day] = date.slice(0, 10).split('-').map(Number)
  return `${year}年${month}月${day}日`
}
