import { between, type Figure, type Kind, single } from '../figures.ts'
import type { Unit } from '../measures.ts'
import { endOfValue } from '../values/names.ts'
import { lastEarnings, lastGoods } from './category.ts'
import { endOfDeal } from './deals.ts'

const levels: Unit[] = ['kg', 'cm', '℃', 'mmol/L', 'mmHg', '次/分', '%', '千卡', '步', '分', '个']
const counts: Unit[] = ['ml', '页', 'km']
/** They tell of money even without a unit. */
const ofMoney = new Set<Kind | undefined>(['back', 'total', 'share'])
/** Behind these a clause of its own tells what was found or drunk: 打了疫苗，37.2 */
const examined = new Set(['医疗', '宝宝用品'])

/** 苹果两斤12, 发工资啦！9600, 打车去医院18, 水电费这个月286 */
const mayFollow = new RegExp(
  `^(?:去[^，\\d]{1,4})?(?:[^\\p{L}\\d:：]|[的个出住入到啦钱款]|来回|往返|回[来家]|分别|[这上本]个?月|[今去每]年|${between}|[\\d一二两三四五六七八九十半]+(?:\\.\\d+)?个?(?:${single}|提))*$`,
  'u',
)

/** Nothing of it is bought: 挤奶 150 120 一共270 */
const measured = /[喝喂奶量测称]|考了|血[压脂红]/
const drunk = /[吃喝喂]奶粉[\s，\d一共]*$/
/** Among sums 炉甘石12 may be one, but not 1.早餐8, 房间号1806 or 白细胞12.3偏高. */
const named = /^[\p{Script=Han}\s]{1,6}(?<!号)$/u
/** 中午吃面12晚上打车20 */
const isOver = /^(?:$|[早中下晚][上午餐饭])/

/**
 * Whether a number without a unit is money: only right behind what is bought, paid or earned, as in 奶茶9. If anything else is named
 * between, that was as likely measured or numbered. `before` and `behind` are what stands around the number in its clause, `said` is
 * all since the last sum. Among sums it may be one more.
 */
export function isMoney({ value, kind }: Figure, before: string, said: string, behind: string): 'surely' | 'perhaps' | undefined {
  const deal = endOfDeal(said)
  const end = Math.max(deal, lastGoods(said)?.end ?? 0, lastEarnings(said)?.end ?? 0)
  const [count, level] = [endOfValue(said, counts), endOfValue(said, levels)]
  // 吃奶 120 150 130 一共400
  if (count > end || (level && level >= end) || (!end && measured.test(said)) || drunk.test(said)) return undefined
  if (ofMoney.has(kind)) return 'surely'
  const category = lastGoods(said)?.meaning.category
  const isAlone = !before.trim()
  // 吃了药38.5, or 买了退烧药，38.5
  const isHeat = value > 35 && value < 42 && value % 1 > 0
  const isFound = examined.has(category!) && (deal ? isHeat && isAlone : isHeat || isAlone)
  if (!end || isFound || !mayFollow.test(said.slice(end)))
    return !isHeat && named.test(before) && isOver.test(behind) ? 'perhaps' : undefined
  // Of 奶粉120 and 鸡蛋2 it isn't sure.
  const isFew = category === '餐饮' && value < 4 && Number.isInteger(value)
  return deal || !(isFew || end === count) ? 'surely' : 'perhaps'
}
