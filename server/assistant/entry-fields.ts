import { isDeepStrictEqual } from 'node:util'
import type { Version } from '../sync/versions.ts'
import type { Sum } from './reading/findings.ts'
import { attributesOf } from './record-text.ts'

/** The account book's page, the same in every calendar. */
const bookPage = '2222222203'

/** One sum of a record, with what its entry takes from the record itself. */
export interface SumReading {
  sum: Sum
  /** Within the day. */
  time: string
  createdAt: unknown
  pages: string[]
}

export const readingOf = (sum: Sum, record: Version): SumReading => ({
  sum,
  time: String(record.event_date ?? record.created_at ?? record.updated_at).slice(10, 19),
  createdAt: record.created_at ?? record.updated_at,
  pages: Array.isArray(record.theme_uuids) ? record.theme_uuids.map(String) : [],
})

const momentOf = ({ sum, time }: SumReading) => sum.day + time

/** A row's columns; those of its attribute lie in an object of their own. */
type Fields = Record<string, unknown> & { attribute?: Record<string, unknown> }

/** What belongs together changes together. */
function fieldsOf(reading: SumReading): Fields[] {
  const { sum, createdAt, pages } = reading
  const { form, amount, category, subCategory, emoji, clause } = sum
  const names = subCategory ? [category, subCategory] : [category]
  return [
    { form_name: form },
    { reserved_number_fields3: amount },
    {
      theme: [category],
      class_of: names.slice(1),
      keywords: names,
      reserved_string_fields: names.join(' - '),
      attribute: { icon: emoji, CalendarEventThemes: { themes: [category] } },
    },
    { event_date: momentOf(reading), created_at: createdAt },
    { theme_uuids: pages.length ? [...new Set([...pages, bookPage])] : [] },
    { content: JSON.stringify({ unit: '元', db_context: { shared_value_map: {}, card: null, text: clause } }) },
  ]
}

/** The entry with whatever this reading says otherwise than the last one; the rest may have been corrected by hand. */
export function changesOf(entry: Partial<Version>, now: SumReading, before?: SumReading) {
  const known = before && fieldsOf(before)
  const isMoved = before && !String(entry.event_date).startsWith(momentOf(before))
  const changed = fieldsOf(now).filter(
    (fields, index) => !isDeepStrictEqual(fields, known?.[index]) && !(isMoved && 'event_date' in fields),
  )
  const { attribute, ...columns } = Object.assign({}, ...changed) as Fields
  if (!attribute) return columns
  return { ...columns, attribute: JSON.stringify({ ...attributesOf(entry), ...attribute }) }
}
