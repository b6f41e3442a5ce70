import { findNumbers, readNumber } from './numbers.ts'

/** Each kind of value is told in one of these. Seconds stand for durations. */
export type Unit = 's' | 'kg' | 'cm' | 'km' | '℃' | 'ml' | '杯' | '步' | '个' | '页' | '分' | 'mmol/L' | 'mmHg' | '次/分' | '%' | '千卡'

/** A number with its unit; 分 may be minutes or points. */
export interface Measure {
  number: number
  amounts: Partial<Record<Unit, number>>
  start: number
  end: number
}

const units: [written: string, is: Partial<Record<Unit, number>>][] = [
  ['个?小时|个?钟头?|h(?![a-z])', { s: 3600 }],
  ['分钟|min', { s: 60 }],
  ['秒钟?', { s: 1 }],
  ['刻钟', { s: 900 }],
  ['公斤|千克|kg', { kg: 1 }],
  ['斤', { kg: 0.5 }],
  ['两(?!个)', { kg: 0.05 }],
  ['克|g(?![a-z])', { kg: 0.001 }],
  ['厘米|公分|cm', { cm: 1 }],
  ['公里|千米|km', { km: 1 }],
  ['米|m(?![a-z])', { cm: 100, km: 0.001 }],
  ['摄氏度|度|℃|°c?', { '℃': 1 }],
  ['毫升|ml', { ml: 1, 杯: 1 / 250 }],
  ['升|l(?![a-z])', { ml: 1000, 杯: 4 }],
  ['大?杯', { 杯: 1 }],
  ['瓶', { 杯: 2 }],
  ['步(?!骤)', { 步: 1 }],
  ['个|下|组', { 个: 1 }],
  ['页', { 页: 1 }],
  ['次/分钟?|bpm', { '次/分': 1 }],
  ['分(?!之|享|别)', { s: 60, 分: 1 }],
  ['mmhg|毫米汞柱', { mmHg: 1 }],
  ['mmol(?:/l)?', { 'mmol/L': 1 }],
  ['[%％]', { '%': 1 }],
  ['千卡|大卡|kcal|卡路里', { 千卡: 1 }],
]
const patterns = units.map(([written, is]) => [new RegExp(`^[多来余]?\\s*(?:${written})`, 'i'), is] as const)

/** 一米六五, 38度5, 两个半小时 */
const decimals = /^(?:(\d{1,2})(?![\d.])|([一二三四五六七八九]{1,2})|半)(?![十百千\d小个分秒公斤克米元块次度天杯碗])/
const half = /^个半(?=小时|钟)/

export function findMeasures(clause: string): Measure[] {
  const measures: Measure[] = []
  for (const { value, start, end } of findNumbers(clause)) {
    if (value === undefined || start < (measures.at(-1)?.end ?? 0)) continue
    const measure = readMeasure(clause, value, { start, end })
    const last = measures.at(-1)
    if (last && last.end === start && isPartOf(last, measure)) Object.assign(last, join(last, measure))
    else measures.push(measure)
  }
  return measures
}

function readMeasure(clause: string, number: number, { start, end }: { start: number; end: number }): Measure {
  const extra = half.exec(clause.slice(end)) ? 1 : 0
  const after = clause.slice(end + extra * 2)
  for (const [pattern, is] of patterns) {
    const unit = pattern.exec(after)?.[0]
    if (unit === undefined) continue
    const rest = unit.startsWith('个') || unit === '分' ? null : decimals.exec(after.slice(unit.length))
    const value = number + extra / 2 + (rest ? decimalsOf(rest[0]) : 0)
    const amounts = Object.fromEntries(Object.entries(is).map(([name, factor]) => [name, round(value * factor)]))
    return { number: value, amounts, start, end: end + extra * 2 + unit.length + (rest?.[0].length ?? 0) }
  }
  return { number, amounts: {}, start, end }
}

const decimalsOf = (text: string) =>
  text === '半' ? 0.5 : Number(`0.${[...text].map((digit) => readNumber(digit)).join('')}`)

const round = (value: number) => Math.round(value * 1000) / 1000

/** 1小时30分钟, 6斤8两 */
const isPartOf = (last: Measure, { amounts }: Measure) =>
  Object.entries(amounts).some(([unit, amount]) => ['s', 'kg'].includes(unit) && amount < (last.amounts[unit as Unit] ?? 0))

const join = (last: Measure, { amounts, end }: Measure) => ({
  end,
  amounts: Object.fromEntries(
    Object.entries(last.amounts).map(([unit, amount]) => [unit, round(amount + (amounts[unit as Unit] ?? 0))]),
  ),
})
