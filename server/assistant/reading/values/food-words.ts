/** By unit, each with the kilocalories of one. */
const foodsByUnit = {
  个:
    '鸡蛋🥚77.5 茶叶蛋🥚77.5 鸡蛋灌饼🥞400 煎蛋🍳95 包子🥟200 馒头🍞220 花卷🍞210 饺子🥟45 煎饼🥞360 手抓饼🥞400 三明治🥪300 汉堡🍔480 ' +
    '粽子🍙300 汤圆🍡70 鸡腿🍗250 鸡翅🍗100 土豆🥔130 红薯🍠180 苹果🍎95 橙子🍊62 梨🍐100',
  碗: '鸡蛋羹🥚110 馄饨🥟350 米饭🍚230 炒饭🍛520 粥🥣70 燕麦🥣150 面条🍜380 牛肉面🍜500 拉面🍜480 米线🍜400 米粉🍜400 排骨汤🍲190 汤🍲90',
  根: '油条🥖230 玉米🌽180 香蕉🍌105',
  片: '面包🍞80 吐司🍞80',
  块: '披萨🍕270 蛋糕🍰260 牛排🥩450 鸡胸肉🍗165',
  盘: '意面🍝450',
  份: '火锅🍲900 沙拉🥗180 红烧肉🍖480 排骨🍖350 牛肉🥩250 鱼🐟200 西红柿炒鸡蛋🍅220 番茄炒蛋🍅220 豆腐🍲140 青菜🥬60 西兰花🥦60',
  只: '虾🦐15',
  颗: '草莓🍓4',
  杯: '牛奶🥛150 酸奶🥛140 豆浆🥛80 咖啡☕60',
}

/**
 * Splits each entry into letters, then signs that are no digits, then the rest up to the space:
 * 鸡蛋🥚77.5 gives 鸡蛋, 🥚 and 77.5. A name may therefore hold neither digits nor spaces.
 */
const read = (list: string) =>
  [...list.matchAll(/(\p{L}+)(\D+)(\S+)/gu)].map(([, name = '', emoji = '', calories]) => ({ name, emoji, calories: Number(calories) }))

export const foods = Object.entries(foodsByUnit).flatMap(([unit, list]) => read(list).map((food) => ({ ...food, unit })))
/**
 * Names must equal those of the values, which is why 喝水 keeps its verb here.
 */
export const drinks = read('喝水💧0 咖啡☕60 奶茶🧋300 牛奶🥛150 豆浆🥛80 果汁🧃110 茶🍵2 啤酒🍺140 红酒🍷125')

/**
 * The first pattern that matches decides, so a clause that tells of both breakfast and lunch
 * counts as breakfast.
 */
export const meals = [
  { key: '早餐', type: 'breakfast', told: /早[餐饭点]|早上(?:.{0,8}吃|[一两])/ },
  { key: '午餐', type: 'lunch', told: /[午中][餐饭]|中午(?:.{0,8}吃|[一两])/ },
  { key: '晚餐', type: 'dinner', told: /晚[餐饭]|晚上(?:.{0,8}吃|[一两])/ },
] as const

/**
 * Both name and distance are keys by which values are looked up, not mere labels.
 */
export const sports = [
  { name: '跑步', emoji: '🏃', distance: '跑步距离' },
  { name: '走路', emoji: '🚶', distance: '步行' },
  { name: '骑车', emoji: '🚴', distance: '骑车距离' },
  { name: '游泳', emoji: '🏊', distance: '游泳距离' },
  { name: '爬山', emoji: '⛰️', distance: '爬山距离' },
]
