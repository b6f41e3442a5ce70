import { readShipped } from '../catalogue/record-types.ts'
import type { Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'

export interface Form {
  name: string
  /** Of its numbers, by their keys. */
  units: Record<string, string>
}

interface Field {
  from_identify: string
  form_suffix?: string
}

/** By the form names that records carry. */
export function formsOf({ catalogueFile }: Server) {
  const forms = readShipped(catalogueFile).flatMap(({ form_name, name, options }) => {
    const { record_form } = JSON.parse(options) as { record_form?: { form_list?: Field[] } }
    const units = (record_form?.form_list ?? []).map(({ from_identify, form_suffix }) => [from_identify, form_suffix])
    return record_form ? [[form_name, { name, units: Object.fromEntries(units) }] as const] : []
  })
  return new Map<string, Form>(forms)
}

/** Numbers of these units are added up: whoever weighs himself twice doesn't weigh twice as much. */
const addedUp = ['毫升', '分钟']

/** What was entered into a form: 奶瓶：配方奶，170毫升，12:40. What can be added up is there by unit, too. */
export function readEntry({ name, units }: Form, { content }: Version) {
  const values = Object.entries(Object(JSON.parse(String(content || '{}'))))
  const parts = values.flatMap(([key, value]) => partOf(value, units[key]))
  const sums = parts.flatMap(({ amount, unit }) => (addedUp.includes(unit) ? [[unit, amount] as const] : []))
  return { text: `${name}：${parts.map(({ words }) => words).join('，')}`, sums: new Map([['次', 1], ...sums]) }
}

function partOf(value: unknown, unit = '') {
  const { start_timer: start = '', end_timer: end, left_duration = 0, right_duration = 0 } = Object(value)
  const span = end ? Date.parse(`${end}Z`) - Date.parse(`${start}Z`) : left_duration + right_duration
  const minutes = Math.round(span / 60_000)
  const when = end ? `${String(start).slice(11, 16)}到${String(end).slice(11, 16)} ` : ''
  if (minutes > 0) return [{ words: `${when}${minutes}分钟`, amount: minutes, unit: '分钟' }]
  const isText = value && (typeof value !== 'object' || Array.isArray(value))
  return isText ? [{ words: `${String(value).replace(/,$/, '')}${unit}`, amount: Number(value) || 0, unit }] : []
}
