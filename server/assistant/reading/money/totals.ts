import type { Sum } from '../findings.ts'
import { namesGoods } from './category.ts'

/** A sum as it was named, which need not be one that was paid. */
export interface Named extends Sum {
  sentence: number
  /** What its sentence says up to it, and of that its own words. */
  lead: string
  before: string
}

const total = /^[=＝]|一共|总共|合计|共计|总计|加起来|共(?=\s*[\d¥])/
export const isTotal = (words: string) => total.test(words)
/** 一共20元, but 三斤苹果一共20元 is a sum like any other. */
export const sumsUp = (words: string) => isTotal(words) && !namesGoods(words)

const change = /(?:找(?:零|回|补|给我|了?我)(?!借)\D{0,6}|找了)[\d一二两三四五六七八九十百]/
const oneOf = /其中|包括|包含/
const split = /aa|(?<!摆)摊|[合拼][租买伙车]|平[分均]|[分摊]下来|拼单|人分/i
const mine = /我(?:们家)?只?[付出摊转]|实付|实际|到手|实发/
/** 七个人打球花了280元，一人40元 */
const eachOne = /^[一每](?:个?人|[家户])/
const perHead = /(?:[每一][家户]|每个?人|一个?人|人均|每位)\D{0,4}[\d一二两三四五六七八九十百]/
/** 门票80元一张, 一斤虾30元 */
const perPiece =
  /[元块][\d一二三四五六七八九半]?钱?\s*[一每/][^元块\d共](?:的|$)|一[^共起\d]\D{0,6}[\d一二两三四五六七八九十百]/

/** What was paid, of all that a line names. */
export const settle = (named: Named[]) => withoutParts(withoutWholes(withoutPrices(withoutChange(named))))

/** 付了100元，找零35元 */
function withoutChange(named: Named[]) {
  const paid: Named[] = []
  for (const sum of named) {
    const last = paid.at(-1)
    if (!change.test(sum.before)) paid.push(sum)
    else if (last) paid.splice(-1, 1, { ...last, amount: round(last.amount - sum.amount) })
  }
  return paid.filter(({ amount }) => amount > 0)
}

/** Of a split bill only one's own share was paid, and what costs so much each was paid with the sum for all. */
function withoutPrices(named: Named[]) {
  const paid: Named[] = []
  for (const sum of named) {
    const last = paid.at(-1)
    if (last?.sentence !== sum.sentence || last.form !== sum.form) paid.push(sum)
    else if (isShare(sum, last)) paid.splice(-1, 1, sum)
    else if (isPriceOf(last, sum)) paid.splice(-1, 1, { ...last, amount: sum.amount, clause: sum.clause })
    else if (!isPriceOf(sum, last)) paid.push(sum)
  }
  return paid
}

const isShare = ({ lead, before, amount }: Named, whole: Named) =>
  whole.amount > amount &&
  (mine.test(before) || (split.test(lead + before) && perHead.test(before)) || eachOne.test(before))

/** 一斤虾30元，买了两斤半，花了75元 */
const isPriceOf = ({ clause, before, amount }: Named, whole: Named) =>
  whole.amount > amount &&
  (perHead.test(before) || (perPiece.test(clause) && !namesGoods(whole.clause) && (whole.amount * 2) % amount === 0))

/** What a total adds to the sums before it: 买菜30元，水果20元，一共60元 */
function withoutWholes(named: Named[]) {
  const paid: Named[] = []
  for (const sum of named) {
    const known = sumsUp(sum.clause) ? amountOf(paid.filter(({ sentence }) => sentence === sum.sentence)) : 0
    const amount = sum.amount < known ? sum.amount : round(sum.amount - known)
    if (amount) paid.push({ ...sum, amount })
  }
  return paid
}

/** 一共花了100元，打车40元，吃饭60元 */
function withoutParts(named: Named[]) {
  const paid: Named[] = []
  /** What may still be told of the last total. */
  let rest = 0
  for (let index = 0; index < named.length; index++) {
    const sum = named[index]!
    const isNext = named[index - 1]?.sentence === sum.sentence
    if (isNext && oneOf.test(sum.before)) rest = paid.at(-1)!.amount
    if (isNext && sum.amount <= rest) rest -= sum.amount
    else {
      paid.push(sum)
      rest = 0
      if (isTotal(sum.clause) || !namesGoods(sum.clause)) index += partsOf(sum, named.slice(index + 1))
    }
  }
  return paid
}

/** How many of the next sums add up to this one. */
function partsOf({ amount, clause, form }: Named, next: Named[]) {
  let rest = amount
  const count = next.findIndex((part) => part.form !== form || (rest = round(rest - part.amount)) <= 0) + 1
  return rest === 0 && (isTotal(clause) || (count > 1 && form === 'accounting_expense')) ? count : 0
}

const amountOf = (sums: Named[]) => sums.reduce((sum, { amount }) => sum + amount, 0)
const round = (amount: number) => Math.round(amount * 100) / 100
