import type { Figure, Kind } from '../figures.ts'
import type { Unit } from '../measures.ts'
import { endOfValue } from '../values/names.ts'
import { Vocabulary, wordsOf } from '../vocabulary.ts'
import { lastEarnings, lastGoods } from './category.ts'
import { endOfDeal } from './deals.ts'

const levels: Unit[] = ['kg', 'cm', '℃', 'mmol/L', 'mmHg', '次/分', '%', '千卡', '步', '分', '个']
const counts: Unit[] = ['ml', '页', 'km']
const measuring = new Vocabulary(
  wordsOf({
    '':
      '量 测 称 喝 喂 吸了 挤了 考了 错了 血压 血脂 胆固醇 甘油三酯 尿酸 尺码 餐后 饭后 糖化 糖耐 显示 比分 水温 里程 房间 座位',
  }),
)
/** They tell of money even without a unit. */
const ofMoney = new Set<Kind | undefined>(['back', 'total', 'share'])

/** Behind one of these stands what was found as often as what it cost: 去医院体检，血红蛋白118 */
const examinations = new Set(['体检', '看病', '药品'])
const paying = /^\s*$|[花付交用收费共才就一每]/

/**
 * Whether a number without a unit is money: 奶茶9, 配钥匙10, but not 体重65. It is if the last thing that was told of is one that is
 * bought, paid or earned, and not one that is measured. `before` is what stands before the number, `said` all since the last sum.
 * At the end of a line, among sums, it may be one.
 */
export function isMoney({ value, kind }: Figure, before: string, said: string, isAtEnd: boolean): 'surely' | 'perhaps' | undefined {
  // 吃奶 120 150 130 一共400
  const measured = Math.max(endOfLevel(said), endOfValue(said, counts))
  if (measured > Math.max(endOfThing(said), endOfDeal(said))) return undefined
  if (ofMoney.has(kind)) return 'surely'
  // 早上39.2，吃了药，下午37.8
  if (value > 35 && value < 42 && value % 1 && /体温|烧|退热|疫苗/.test(said)) return undefined
  const isPrice = paying.test(before) || !examinations.has(lastGoods(said)?.meaning.subCategory ?? '')
  const goesOn = before.trim().length < 5 && isPrice
  const isListed = isAtEnd && /^[^\d，]{0,6}$/.test(before)
  return isPaidFor(before, value) ?? (goesOn ? isPaidFor(said, value) : undefined) ?? (isListed ? 'perhaps' : undefined)
}

/** Of 奶粉120 and 鸡蛋2 it isn't sure. */
function isPaidFor(words: string, amount: number) {
  const category = lastGoods(words)?.meaning.category
  const [end, deal] = [endOfThing(words), endOfDeal(words)]
  if (Math.max(end, deal) <= endOfLevel(words)) return undefined
  const isFew = category === '餐饮' && amount < 4 && Number.isInteger(amount)
  const isDoubtful = isFew || (end === endOfValue(words, counts) && category !== '交通')
  return deal || !isDoubtful ? 'surely' : 'perhaps'
}

const endOfThing = (words: string) => Math.max(lastGoods(words)?.end ?? 0, lastEarnings(words)?.end ?? 0)
const endOfLevel = (words: string) => Math.max(endOfValue(words, levels), measuring.findIn(words).at(-1)?.end ?? 0)
