import type { Author, Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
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
export function recollect(author: Author, question: string, calendarId = 0) {
  const words = keywordsOf(question, 10).filter((word) => !asking.has(word)).slice(0, fewWords)
  const [word = '', records = []] = findFirst(author, words.length ? words : [''], calendarId)
  const found = records.map((record) => `- ${dayOf(record)}：${excerptOf(record.text)}`).join('\n')
  const about = word ? `关于「${word}」，你记录过：` : '你最近的记录：'
  const nothing = words.length ? `没有找到提到「${words.join('」「')}」的记录。` : '我还没有找到你写下的文字。'
  return [introduction, ...(found ? [about, found] : [nothing])].join('\n\n')
}

/** Questions that `recollect` can answer. */
export function suggestQuestions(author: Author, calendarId: number) {
  const texts = findRecords(author, '', { calendarId, limit: manyRecords }).map(({ text }) => text)
  const keywords = keywordsOf(texts.join('\n'), 4)
  return {
    text: '这里没有连接智能服务，但我可以翻看你的记录。你可以这样问我：',
    questions: keywords.slice(0, 3).map((word) => `我什么时候提到过「${word}」？`),
    keywords,
  }
}

function findFirst(author: Author, words: string[], calendarId: number) {
  for (const word of words) {
    const records = findRecords(author, word, { calendarId, limit: fewRecords })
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

/** The latest in which the word stands; every text holds ''. */
function findRecords({ server, userId }: Author, word: string, { calendarId, limit }: Search): Found[] {
  const all = () => server.database.sql.all`SELECT calendar_id FROM members WHERE user_id = ${userId}`
  const calendars = calendarId ? [calendarId] : all().map(({ calendar_id }) => Number(calendar_id))
  const found = calendars.flatMap((id) => [...recordsWith(server, id, word).take(limit)])
  return found.sort((one, other) => (one.date > other.date ? -1 : 1)).slice(0, limit)
}

function* recordsWith({ database: { sql } }: Server, calendarId: number, word: string): Generator<Found> {
  const rows = sql.iterate`SELECT content FROM rows WHERE kind = 'DbMenstruation' AND calendar_id = ${calendarId}
    AND (${word} = '' OR instr(content, ${word})) ORDER BY content ->> 'event_date' DESC`
  for (const { content } of rows) {
    const record = JSON.parse(String(content)) as Version
    const { say, tags } = readRecord(record)
    const says = (say || tags.length) && [say, ...tags].some((text) => text.includes(word))
    if (says && !record.is_delete) yield { date: String(record.event_date ?? record.created_at), text: say || tags.join('、') }
  }
}

function dayOf({ date }: Found) {
  const [year, month, day] = date.slice(0, 10).split('-').map(Number)
  return `${year}年${month}月${day}日`
}
