import type { Author, Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { longestPiece } from '../turns.ts'
import { readRecord } from './record-text.ts'
import { excerptOf, keywordsOf } from './words.ts'

const fewRecords = 3
const fewWords = 3
const manyRecords = 50

const introduction = '（测试回复）这里没有连接智能服务，我只能翻看你的记录。'

/** Words that ask, and say nothing of what is asked for. */
const asking = new Set(
  (
    '什么 什么时候 多少 几次 一次 怎么 怎样 为什么 哪里 哪儿 哪些 哪天 最近 上次 上周 这周 之前 以前 ' +
    '我有 我想 一想 都在 关于 关注 话题 主要 提到 写过 做过 记录 记录过 告诉 叶叶 你好'
  ).split(' '),
)

/** Looks into the records of one calendar, or of all that the user has (0), and names the days. */
export async function recollect(author: Author, question: string, calendarId = 0) {
  const words = keywordsOf(question, 10).filter((word) => !asking.has(word)).slice(0, fewWords)
  const [word = '', records = []] = await findFirst(author, words.length ? words : [''], calendarId)
  const found = records.map((record) => `- ${dayOf(record)}：${excerptOf(record.text)}`).join('\n')
  const about = word ? `关于「${word}」，你记录过：` : '你最近的记录：'
  const nothing = words.length ? `没有找到提到「${words.join('」「')}」的记录。` : '我还没有找到你写下的文字。'
  return [introduction, ...(found ? [about, found] : [nothing])].join('\n\n')
}

/** Questions that `recollect` can answer. */
export async function suggestQuestions(author: Author, calendarId: number) {
  const records = await findRecords(author, '', { calendarId, limit: manyRecords })
  const keywords = keywordsOf(records.map(({ text }) => text).join('\n'), 4)
  return {
    text: '这里没有连接智能服务，但我可以翻看你的记录。你可以这样问我：',
    questions: keywords.slice(0, 3).map((word) => `我什么时候提到过「${word}」？`),
    keywords,
  }
}

async function findFirst(author: Author, words: string[], calendarId: number) {
  for (const word of words) {
    const records = await findRecords(author, word, { calendarId, limit: fewRecords })
    if (records.length) return [word, records] as const
  }
  return []
}

interface Found {
  date: string
  text: string
}

interface Search {
  calendarId: number
  limit: number
}

interface Looking {
  word: string
  limit: number
  found: Found[]
}

/** The latest in which the word stands; every text holds ''. */
async function findRecords(author: Author, word: string, { calendarId, limit }: Search) {
  const { server, userId } = author
  const all = () => server.database.sql.all`SELECT calendar_id FROM members WHERE user_id = ${userId}`
  const calendars = calendarId ? [calendarId] : all().map(({ calendar_id }) => Number(calendar_id))
  const found: Found[] = []
  for (const id of calendars) {
    const own: Found[] = []
    let place: Place | undefined = newest
    while (place && own.length < limit) {
      await server.turns.take(userId)
      place = readOlder(server, id, place, { word, limit, found: own })
    }
    found.push(...own)
  }
  return found.sort((one, other) => (one.date > other.date ? -1 : 1)).slice(0, limit)
}

/** Where a record stands among those of its calendar. */
type Place = Pick<Found, 'date'> & { id: number }

const newest: Place = { date: '~', id: 0 }

/** Looks through older records for as long as a turn may last, and says where it stopped; nothing at the end. */
function readOlder({ database: { sql } }: Server, calendarId: number, { date, id }: Place, { word, limit, found }: Looking) {
  const records = sql.iterate`SELECT id, coalesce(content ->> 'event_date', content ->> 'created_at', '') AS date,
    iif(instr(content, ${word}), content, NULL) AS record FROM rows
    WHERE kind = 'DbMenstruation' AND calendar_id = ${calendarId}
    AND coalesce(content ->> 'event_date', content ->> 'created_at', '') <= ${date}
    AND (coalesce(content ->> 'event_date', content ->> 'created_at', '') < ${date} OR id < ${id})
    ORDER BY date DESC, id DESC`
  const end = performance.now() + longestPiece
  for (const { id, date, record } of records) {
    const place = { date: String(date), id: Number(id) }
    const text = record && textWith(word, JSON.parse(String(record)))
    if (text) found.push({ date: place.date, text })
    if (found.length === limit || performance.now() > end) return place
  }
  return undefined
}

function textWith(word: string, record: Version) {
  const { say, tags } = readRecord(record)
  const says = !record.is_delete && [say, ...tags].some((text) => text.includes(word))
  return says && (say || tags.join('、'))
}

function dayOf({ date }: Found) {
  const [year, month, day] = date.slice(0, 10).split('-').map(Number)
  return `${year}年${month}月${day}日`
}
