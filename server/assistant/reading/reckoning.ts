import { type Clock, clocksIn, minutesBetween, minutesOfDay } from './clocks.ts'
import { countsSomething, inYuan } from './figures.ts'
import { findMeasures, scalesOf, type Measure, type Unit } from './measures.ts'
import { findNumbers } from './numbers.ts'

/**
 * Models copy well and reckon badly. So they write 18*2, 100-37.5 or 22:00-5:00, and this makes numbers of it: of figures that
 * stand in the words, in whatever way, and of each as often as it stands there. All else is nothing.
 */
export class Reckoning {
  private readonly figures: Figure[]
  private readonly measures: Measure[]
  private readonly clocks: Clock[]
  /** What has counted. */
  private readonly used: string[] = []
  /** 爸爸妈妈一人60: no figure tells how many they are. */
  private readonly isShared: boolean
  /** 两斤排骨，一斤38: without a price for one, two packs for 216 cost 216. */
  private readonly isPriced: boolean

  constructor(words: string) {
    this.figures = numbersIn(words)
    this.measures = measuresIn(words)
    this.clocks = clocksIn(words)
    this.isShared = /[每各半双]|一人|来回|aa/i.test(words)
    this.isPriced = this.isShared || /[*×x]|一[^\d共起下直定样些]/.test(words)
  }

  /** In yuan, with the place of its first figure, if it can be, behind `from`. */
  sum(told: string, from: number) {
    const holding = (amount: number) => this.figures.filter(({ values }) => values.includes(amount))
    // 十点 is no ten yuan, unless there are no others.
    const sumsOf = (amount: number) => holding(amount).filter(({ isCount }) => !isCount)
    const isSum = this.isPriced || !/[*×x]/.test(told)
    const reckoned = isSum && this.reckon(told, this.count, (amount) => sumsOf(amount).length)
    if (!reckoned) return undefined
    const places = holding(reckoned.first)
    return { amount: reckoned.amount, at: (places.find(({ start }) => start >= from) ?? places[0]!).start }
  }

  /** In whichever unit it was told, if it is usual. */
  value(told: string, unit: Unit, isUsual: (amount: number) => boolean) {
    const [from, to] = unit === 's' ? clocksIn(told) : []
    if (from && to) return this.span(from, to)
    const all = this.measures.flatMap((one) => amountsOf(one, unit, [unit === 's' ? 60 : 1]))
    const measured = (figure: string) => {
      const meant = measuresIn(figure).flatMap((one) => amountsOf(one, unit, scalesOf(unit)))
      return all.find((one) => meant.some((other) => Math.abs(one - other) < 0.001))
    }
    return this.reckon(told, measured, (amount) => all.filter((one) => one === amount).length, isUsual)?.amount
  }

  /** Adds up products, each of one quantity and counts. */
  private reckon(told: string, quantityOf: Read, timesOf: (quantity: number) => number, isUsual = (amount: number) => amount !== 0) {
    const products = /[()（）]/.test(told) ? [] : (told.split('=')[0]!.match(/[+-]?[^+-]+/g) ?? [])
    const quantities: number[] = []
    const amounts = products.map((product) => {
      const factors = product.split(/(?=[*×x/÷]\s*[\d一二两三四五六七八九十])/)
      // Whichever way round they are told: the largest that counts nothing else.
      const weights = factors.map(quantityOf).map((one = Number.NaN) => (timesOf(one) ? one + fortune : one || -1))
      const index = weights.indexOf(Math.max(...weights))
      const numbers = factors.map((factor, at) => (at === index ? quantityOf : this.count)(factor) ?? Number.NaN)
      quantities.push(numbers[index]!)
      const amount = numbers.reduce((all, one, at) => (/^[/÷]/.test(factors[at]!) ? all / one : all * one))
      return product.startsWith('-') ? -amount : amount
    })
    const amount = Math.round(amounts.reduce((sum, one) => sum + one, 0) * 1000) / 1000
    const isFit = quantities.length && Number.isFinite(amount) && isUsual(amount)
    return isFit && this.isLeft(quantities.map((one) => [String(one), timesOf(one) || 1])) ? { amount, first: quantities[0]! } : undefined
  }

  /** Whether all these have counted less often than they stand in the words. Then they have now. */
  private isLeft(found: [key: string, times: number][]) {
    const used = [...this.used, ...found.map(([key]) => key)]
    const isLeft = found.every(([key, times]) => used.filter((one) => one === key).length <= times)
    if (isLeft) this.used.push(...found.map(([key]) => key))
    return isLeft
  }

  private count = (factor: string) =>
    numbersIn(factor)
      .flatMap(({ values }) => values)
      .find((one) => this.figures.some(({ values }) => values.includes(one)) || (this.isShared && [2, 3, 4, 5, 6].includes(one)))

  /** In seconds; less than half a day, unless it is sure which half is meant. */
  private span(...told: [from: Clock, to: Clock]) {
    const [from, to] = told.map(({ minutes }) => {
      const every = (time: number) => this.clocks.filter((clock) => (clock.minutes - minutes) % time === 0)
      return every(minutesOfDay).length ? every(minutesOfDay) : every(minutesOfDay / 2)
    })
    if (!from![0] || !to![0] || !this.isLeft([[`from ${from![0].minutes}`, from!.length]])) return undefined
    // Whether it was morning or evening the words know better.
    const said = [from![0], to![0]].map((clock, index) => (clock.isSure ? clock : told[index]!))
    const isSure = told.some((clock) => clock.isSure) || said.every((clock) => clock.isSure)
    return minutesBetween(said[0]!, said[1]!, isSure) * 60
  }
}

type Read = (figure: string) => number | undefined

/** More than anybody counts. */
const fortune = 1e12

interface Figure {
  /** As it may be meant: 三十七块五 is 37.5, and 两毛 0.2, or the number as it stands. */
  values: number[]
  isCount: boolean
  start: number
}

const numbersIn = (text: string): Figure[] =>
  findNumbers(text).map(({ value = Number.NaN, start, end }) => {
    const after = text.slice(end, end + 20)
    const yuan = inYuan(value, after)?.value
    return { values: [yuan ?? value, value], isCount: yuan === undefined && /^[^/]/.test(after) && countsSomething(after), start }
  })

/** 155/92 are two, and runners write 10k. */
const measuresIn = (text: string) =>
  findMeasures(text.replaceAll(/(?<=\d)\s*[/／]\s*(?=\d)|\n/g, '，').replaceAll(/(?<=\d)k(?![a-z步])/gi, '公里'))

/** A number without a unit may be told in any of these scales. */
const amountsOf = ({ amounts, bare }: Measure, unit: Unit, scales: number[]) =>
  [amounts[unit] ?? (bare === undefined ? [] : scales.map((scale) => bare * scale))].flat()
