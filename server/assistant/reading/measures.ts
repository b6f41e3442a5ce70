import { findNumbers, type FoundNumber, readNumber } from './numbers.ts'

/** Each kind of value is told in one of these; a duration in seconds. */
export type Unit =
  's' | 'kg' | 'cm' | 'km' | '℃' | 'ml' | '杯' | '步' | '个' | '页' | '分' | 'mmol/L' | 'mmHg' | '次/分' | '%' | '千卡'

export type Amounts = Partial<Record<Unit, number>>

export interface Measure {
  /** In each unit that may be meant: 分 are minutes or points. */
  amounts: Amounts
  /** The number, if nothing is counted: 数学98 */
  bare?: number
  start: number
  end: number
}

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
    ['分(?![之享别])', { s: 60, 分: 1 }],
    ['mmhg|毫米汞柱', { mmHg: 1 }],
    ['mmol(?:/l)?', { 'mmol/L': 1 }],
    ['[%％]', { '%': 1 }],
    ['千卡|大卡|kcal|卡路里', { 千卡: 1 }],
  ] satisfies [written: string, factors: Amounts][]
).map(([written, factors]) => ({ written: new RegExp(`^(个半(?=小时|钟)|)[多来余]?\\s*(?:${written})`, 'i'), factors }))

/** How much one of anything that it is told in comes to: 斤, 克 */
export const scalesOf = (unit: Unit) => units.flatMap(({ factors }) => (factors as Amounts)[unit] ?? [])

const things =
  '斤公克个只条张件杯瓶袋盒包份串双本碗根支枝盘粒颗把枚次天小分人箱桶台套顿两米毫升块对辆层级道行句门位名朵棵株座间栋顶面滴股格键胎帧回餐口匹头副幅封捆叠排桌筐船针折通' +
  '年月周日号时点秒刻步趟遍页章节组圈度题字篇首场局阵下招成期美欧港英刀岁楼倍代世集部'
/** They begin like units: 花了20回家 */
const otherWords =
  '包车|包邮|点外卖|点了|点菜|把车|把它|套圈|门票|回[家来去]|下[馆单厨]|分给|本来|天哪|场地|排队|口红|头发|面[包膜条]|小吃|位置|对面|期末|公交|成交|台灯|餐费|双十'
const unitBehind = new RegExp(
  `^[多来余几]?\\s*(?!${otherWords})(?:[${things}%％a-z/]|[:：.~-]\\d|千[米克卡]|[大兆]卡|卡路里|兆|里路|钟|积分|金币|星期|晚上)`,
  'i',
)

/** Whether a unit follows the number, known or not. */
export const countsSomething = (after: string) => unitBehind.test(after)

export function findMeasures(clause: string): Measure[] {
  const measures: Measure[] = []
  for (const number of findNumbers(clause)) {
    const last = measures.at(-1)
    if (number.value === undefined || number.start < (last?.end ?? 0)) continue
    const measure = readMeasure(clause, number.value, number)
    if (last && isContinued(last, measure)) Object.assign(last, join(last, measure))
    else measures.push(measure)
  }
  return measures
}

function readMeasure(clause: string, number: number, { start, end }: FoundNumber): Measure {
  const after = clause.slice(end)
  for (const { written, factors } of units) {
    const [unit, half] = written.exec(after) ?? []
    if (unit === undefined) continue
    const found = decimals.exec(after.slice(unit.length))?.[0] ?? ''
    const rest = unit === '个' || (unit === '分' && found !== '半') ? '' : found
    const value = number + (half || rest === '半' ? 0.5 : 's' in factors ? readSixtieths(rest) : readDecimals(rest))
    const amounts = mapAmounts(factors, (factor) => value * factor)
    return { amounts, start, end: end + unit.length + rest.length }
  }
  /** 一称, 一起 */
  const isOne = clause.slice(start, end) === '一'
  return { amounts: {}, bare: isOne || countsSomething(after) ? undefined : number, start, end }
}

/** 一米六五, 38度5, 三小时半, and in sixtieths 8小时20 */
const decimals =
  /^(?:\d{1,2}|[一二三四五六七八九]{1,2}|半)(?![\d.一二三四五六七八九十百千小个分秒刻公斤克米元块次度天杯碗两m])/
const readSixtieths = (digits: string) => (readNumber(digits) ?? 0) / 60
const readDecimals = (digits: string) => Number(`0.${[...digits].map((digit) => readNumber(digit)).join('')}`)

/** 1小时30分钟, 6斤8两 */
const isContinued = (last: Measure, { amounts, start }: Measure) =>
  last.end === start && (['s', 'kg'] as const).some((unit) => (amounts[unit] ?? Infinity) < (last.amounts[unit] ?? 0))

const join = (last: Measure, { amounts, end }: Measure) => ({
  amounts: mapAmounts(last.amounts, (amount, unit) => amount + (amounts[unit] ?? 0)),
  end,
})

const mapAmounts = (amounts: Amounts, change: (amount: number, unit: Unit) => number): Amounts =>
  Object.fromEntries(
    Object.entries(amounts).map(([unit, amount]) => [unit, Math.round(change(amount, unit as Unit) * 1000) / 1000]),
  )
