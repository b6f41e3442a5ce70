import type { Author } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { today } from '../time.ts'
import { type AskedCalendar, askedCalendars } from './asked-calendars.ts'
import { askedDays } from './asked-days.ts'
import { type Form, formsOf, readEntry } from './entered.ts'
import { ofChild } from './family.ts'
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
  /** What all that was spent, received and entered then comes to, by month, child and name: 支出 餐饮（元）, 奶瓶（毫升） */
  months: Map<string, Map<string, number>>
}

const mostMentions = 50
const lastOfNamed = 5
/** Letters of each, and of all. */
const [excerpt, lettersOfRecords, lettersOfEntries] = [200, 4000, 1500]

export async function remember(author: Author, said: Said): Promise<Memory> {
  const { question } = said
  const day = today(author.server.world)
  const asked = askedDays(question, day)
  const [from, to] = asked ?? [String(Temporal.PlainDate.from(day).subtract({ days: 30 })), day]
  const { calendars } = askedCalendars(author, said)
  const forms = formsOf(author.server)
  const named = [...forms].filter(([, { name }]) => question.includes(name))
  const { records: mentions } = await recollect(author, said, mostMentions)
  const days = new Days(forms)
  for (const { id, child } of calendars) await lookThrough(author, id, { from, to, take: (record, date) => days.take(record, date, child) })
  const last: Found[] = []
  for (const calendar of calendars) for (const form of named) last.push(...(await lastOf(author, calendar, form)))
  // What mentions the same words on other days leaves room for the days that were asked for.
  const first = inShort(mentions, asked ? lettersOfRecords / 2 : lettersOfRecords)
  return {
    today: day,
    records: inShort([...first, ...days.records.sort(latestFirst), ...mentions], lettersOfRecords),
    entries: inShort([...last, ...days.entries.sort(latestFirst)], lettersOfEntries),
    months: days.months,
  }
}

/** What stands in the records of some days. */
class Days {
  readonly records: Found[] = []
  readonly entries: Found[] = []
  readonly months: Memory['months'] = new Map()
  private readonly forms: Map<string, Form>

  constructor(forms: Map<string, Form>) {
    this.forms = forms
  }

  take(record: Version, date: string, child: string) {
    const { form_name, theme, reserved_number_fields3: yuan } = record
    const form = this.forms.get(String(form_name))
    const month = date.slice(0, 7) + ofChild(child)
    if (form_name === 'accounting_expense') this.add(month, `支出 ${listOf(theme)[0]}`, '元', Number(yuan))
    else if (form_name === 'accounting_income') this.add(month, `收入 ${listOf(theme)[0]}`, '元', Number(yuan))
    else if (form) {
      const { text, sums } = readEntry(form, record)
      this.entries.push({ date, text, child })
      for (const [unit, amount] of sums) this.add(month, form.name, unit, amount)
    } else this.records.push({ date, text: textWith('', record), child })
  }

  private add(month: string, name: string, unit: string, amount: number) {
    const sums = this.months.getOrInsertComputed(month, () => new Map<string, number>())
    const key = `${name}（${unit}）`
    sums.set(key, Math.round(((sums.get(key) ?? 0) + amount) * 100) / 100)
  }
}

/** What was last entered into a form, however long ago. */
async function lastOf(author: Author, { id, child }: AskedCalendar, [name, form]: [string, Form]) {
  const found: Found[] = []
  const take = (record: Version, date: string) => found.push({ date, text: readEntry(form, record).text, child }) === lastOfNamed
  await lookThrough(author, id, { word: `"form_name":"${name}"`, take })
  return found
}

/** Those that come first go in. */
function inShort(found: Found[], letters: number) {
  let left = letters
  const short = found.map((one) => ({ ...one, text: one.text.slice(0, excerpt) }))
  const told = new Map(short.map((one) => [one.date + one.child + one.text, one]))
  return [...told.values()].filter(({ text }) => text && (left -= text.length) > 0).sort(latestFirst)
}
