/*
 * Lists food names and the addresses of card backgrounds, chosen by `detail`; anything else is
 * refused.
 */
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

const topFoods = '鸡蛋,牛奶,米粉,南瓜,胡萝卜,苹果,香蕉,西兰花,牛肉,三文鱼'
const foods =
  '小米,燕麦,面条,馒头,红薯,土豆,山药,菠菜,白菜,番茄,黄瓜,豌豆,玉米,木耳,豆腐,猪肉,鸡肉,鳕鱼,虾,猪肝,梨,桃子,蓝莓,草莓,猕猴桃,牛油果,酸奶,奶酪,芝麻,核桃'

/** Numbers stand for the pictures of `pictures.ts`. */
const backgrounds = { countdownDay: [1, 2, 3, 4, 5, 6], birthday: [7, 8, 9, 10], memorial: [11, 12, 13, 14] }

/**
 * `pictureAt` takes one or two digits here, so numbers must stay below 100.
 */
const backgroundPath = (number: number) => `/mstatic/background/${number}.svg`

export function getResources({ detail, origin }: Call) {
  if (detail === 'childrenFoodTags') return { tags: foods, top_tags: topFoods }
  refuseUnless(detail === 'countdownDays', '没有这项资源')
  const addresses = (numbers: number[]) => numbers.map((number) => origin + backgroundPath(number))
  // Keys become `countdownDay_background` and so on, with 1 leading to `/mstatic/background/1.svg`
  // on the request's origin.
  return Object.fromEntries(
    Object.entries(backgrounds).map(([card, numbers]) => [`${card}_background`, addresses(numbers)]),
  )
}
