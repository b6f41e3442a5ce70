import { calendarsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { today } from '../time.ts'
import { askedDays } from './asked-days.ts'
import { formsOf, readEntry } from './entered.ts'
import type { Said } from './mind.ts'
import type { Day } from './reading/findings.ts'
import { listOf } from './record-text.ts'
import { type Found, latestFirst, lookThrough, recollect, textWith } from './recollection.ts'

/** What an answer can be made of; the latest first. */
export interface Memory {
  today: Day
  /** What mentions the words that were asked for, and what was written on the days that the question is about. */
  records: Found[]
  /** What was entered into forms on these days, and what was last entered into those that the question names. */
  entries: Found[]
  /** What all that was spent, received and entered then comes to, by month and name: 支出 餐饮（元）, 奶瓶（毫升） */
  months: Map<string, Map<string, number>>
}

const mostMentions = 50
const lastOfNamed = 5
/** Letters of each, and of all. */
const [excerpt, lettersOfRecords, lettersOfEntries] = [200, 4000, 1500]

export async function remember(author: Author, { question, calendarId = 0 }: Said): Promise<Memory> {
  const day = today(author.server.world)
  const [from, to] = askedDays(question, day)
  const calendars = calendarId ? [calendarId] : calendarsOf(author)
  const forms = formsOf(author.server)
  const { records } = await recollect(author, question, calendarId, mostMentions)
  const [named, entries, months]: [Found[], Found[], Memory['months']] = [[], [], new Map()]
  const add = (date: string, name: string, unit: string, amount: number) => {
    const sums = months.getOrInsertComputed(date.slice(0, 7), () => new Map<string, number>())
    const key = `${name}（${unit}）`
    sums.set(key, Math.round(((sums.get(key) ?? 0) + amount) * 100) / 100)
  }
  const take = (record: Version, date: string) => {
    const { form_name, theme, reserved_number_fields3: yuan } = record
    const form = forms.get(String(form_name))
    if (form_name === 'accounting_expense') add(date, `支出 ${listOf(theme)[0]}`, '元', Number(yuan))
    else if (form_name === 'accounting_income') add(date, `收入 ${listOf(theme)[0]}`, '元', Number(yuan))
    else if (form) {
      const entry = readEntry(form, record)
      entries.push({ date, text: entry.text })
      for (const [unit, amount] of entry.sums) add(date, form.name, unit, amount)
    } else records.push({ date, text: textWith('', record) })
  }
  for (const id of calendars) await lookThrough(author, id, { from, to, take })
  for (const [name, form] of forms) {
    if (!question.includes(form.name)) continue
    const takeLast = (record: Version, date: string) => named.push({ date, text: readEntry(form, record).text }) % lastOfNamed === 0
    for (const id of calendars) await lookThrough(author, id, { word: `"form_name":"${name}"`, take: takeLast })
  }
  entries.sort(latestFirst)
  return {
    ...{ today: day, months, records: inShort(records, lettersOfRecords) },
    entries: inShort([...named, ...entries], lettersOfEntries),
  }
}

/** Those that come first go in. */
function inShort(found: Found[], letters: number) {
  let left = letters
  const told = new Map(found.map(({ date, text }) => [date + text, { date, text: text.slice(0, excerpt) }]))
  return [...told.values()].filter(({ text }) => text && (left -= text.length) > 0).sort(latestFirst)
}
