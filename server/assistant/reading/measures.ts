/*
 * Turns the numbers of a clause into measures with every unit they may be meant in. Each figure of
 * `figuresIn` is matched with the text right behind it against `units`, where the first pattern
 * that fits wins, and its value is multiplied by that entry's factors. A measure right behind a
 * larger one of the same unit is added to it, so figures must be read from left to right.
 */
import { type Figure, figuresIn, type Kind } from './figures.ts'
import { readNumber } from './numbers.ts'

/** Each kind of value is told in one of these; a duration in seconds. */
export type Unit =
  's' | 'kg' | 'cm' | 'km' | '℃' | 'ml' | '杯' | '步' | '个' | '页' | '分' | 'mmol/L' | 'mmHg' | '次/分' | '%' | '千卡'

export type Amounts = Partial<Record<Unit, number>>

export interface Measure {
  /** In each unit that may be meant: 分 are minutes or points. */
  amounts: Amounts
  /** The number, if nothing is counted: 数学98 */
  bare?: number
  kind?: Kind
  /**
   * Both are offsets in the clause; `end` lies behind the unit and its decimals, and a next
   * measure must start just there to be added.
   */
  start: number
  end: number
}

/**
 * Order matters: 个小时 and 分钟 must be tried before the bare 个 and 分, which would match their first
 * letter. The first group catches 个半, so 2 before 个半小时 is 2.5 hours, 9000 s.
 */
const units = (
  [
    ['个?[多来]?(?:小时|钟头?)|h(?![a-z])', { s: 3600 }],
    ['分钟|min', { s: 60 }],
    ['刻钟', { s: 900 }],
    ['秒钟?', { s: 1 }],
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
    ['个|下', { 个: 1 }],
    ['页', { 页: 1 }],
    ['次/分钟?|bpm', { '次/分': 1 }],
    ['分', { s: 60, 分: 1 }],
    ['mmhg|毫米汞柱', { mmHg: 1 }],
    ['mmol(?:/l)?', { 'mmol/L': 1 }],
    ['[%％]', { '%': 1 }],
    ['千卡|大卡|kcal|卡路里', { 千卡: 1 }],
  ] satisfies [written: string, factors: Amounts][]
).map(([written, factors]) => ({ written: new RegExp(`^\\s*(个半|)[多来余]?\\s*(?:${written})`, 'i'), factors }))

/** How much one of anything that it is told in comes to: 斤, 克 */
export const scalesOf = (unit: Unit) => units.flatMap(({ factors }) => (factors as Amounts)[unit] ?? [])

export function findMeasures(clause: string): Measure[] {
  const measures: Measure[] = []
  for (const figure of figuresIn(clause)) {
    const last = measures.at(-1)
    // In 8小时20 the 20 was already read as part of the hours, so its own figure is skipped.
    if (figure.start < (last?.end ?? 0)) continue
    const measure = readMeasure(clause, figure)
    if (last && isContinued(last, measure)) Object.assign(last, join(last, measure))
    else measures.push(measure)
  }
  return measures
}

function readMeasure(clause: string, { value: number, unit, kind, start, end }: Figure): Measure {
  const after = clause.slice(end)
  for (const { written, factors } of units) {
    const [counted, half] = written.exec(after) ?? []
    if (counted === undefined) continue
    const found = decimals.exec(after.slice(counted.length))?.[0] ?? ''
    // 三杯五十四 are three, and cost 54.
    const rest = /[个杯瓶分]$/.test(counted) && found !== '半' ? '' : found
    // 一米六五 is 1 + 0.65, so 165 cm; 8小时20 is 8 + 20/60 hours, so 30000 s.
    const value = number + (half || rest === '半' ? 0.5 : 's' in factors ? readSixtieths(rest) : readDecimals(rest))
    const amounts = mapAmounts(factors, (factor) => value * factor)
    return { amounts, kind, start, end: end + counted.length + rest.length }
  }
  return { amounts: {}, bare: unit ? undefined : number, kind, start, end }
}

/** 一米六五, 38度5, 三小时半, and in sixtieths 8小时20 */
const decimals =
  /^(?:\d{1,2}|[零〇一二三四五六七八九]{1,2}|[二三四五]?十[一二三四五六七八九]?|半)(?![\d.一二三四五六七八九十百千小个分秒刻公斤克米元块次度天杯碗两m页子宝胎])/
const readSixtieths = (digits: string) => (readNumber(digits) ?? 0) / 60
/**
 * Read digit by digit, since `readNumber` takes 六五 as a whole for a guess and gives undefined.
 * Without digits this is 0.
 */
const readDecimals = (digits: string) => Number(`0.${[...digits].map((digit) => readNumber(digit)).join('')}`)

/** 1小时30分钟, 6斤8两 */
const isContinued = (last: Measure, { amounts, start }: Measure) =>
  last.end === start && (['s', 'kg'] as const).some((unit) => (amounts[unit] ?? Infinity) < (last.amounts[unit] ?? 0))

/**
 * Only units of the first measure stay: 1小时30分 is 5400 s, and the 30 points that 分 might mean are
 * dropped.
 */
const join = (last: Measure, { amounts, end }: Measure) => ({
  amounts: mapAmounts(last.amounts, (amount, unit) => amount + (amounts[unit] ?? 0)),
  end,
})

/**
 * Rounds to three places, which hides floating-point remainders but turns less than 0.0005 of a
 * unit into 0.
 */
const mapAmounts = (amounts: Amounts, change: (amount: number, unit: Unit) => number): Amounts =>
  Object.fromEntries(
    Object.entries(amounts).map(([unit, amount]) => [unit, Math.round(change(amount, unit as Unit) * 1000) / 1000]),
  )
