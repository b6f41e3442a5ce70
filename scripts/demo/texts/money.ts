/**
 * Lists the kinds of spending and earning, with examples and the range of their amounts. The
 * shares of either list add up to 100, so a share reads as a percentage. A range may have equal
 * ends, as in the mortgage of 5800, which fixes the amount.
 */
export interface Category {
  name: string
  emoji: string
  color: number
  share: number
  /** What it was, and between which amounts. */
  items: [name: string, from: number, to: number][]
}

/**
 * 34 + 14 + 16 + 14 + 4 + 5 + 6 + 3 + 4 makes 100; a new kind has to take its share from the
 * others to keep that.
 */
export const expenses: Category[] = [
  {
    name: '餐饮',
    emoji: '🍜',
    color: 0xffff8a65,
    share: 34,
    items: [
      ['早餐', 6, 18],
      ['午饭', 18, 45],
      ['买菜', 30, 160],
      ['奶茶', 12, 26],
      ['聚餐', 120, 480],
    ],
  },
  {
    name: '购物',
    emoji: '🛍️',
    color: 0xffba68c8,
    share: 14,
    items: [
      ['衣服', 89, 499],
      ['日用品', 15, 120],
      ['护肤品', 99, 380],
    ],
  },
  {
    name: '交通',
    emoji: '🚇',
    color: 0xff4fc3f7,
    share: 16,
    items: [
      ['地铁', 3, 9],
      ['打车', 14, 68],
      ['加油', 260, 380],
      ['停车', 5, 40],
    ],
  },
  {
    name: '宝宝用品',
    emoji: '🍼',
    color: 0xfff06292,
    share: 14,
    items: [
      ['奶粉', 268, 368],
      ['尿不湿', 89, 159],
      ['绘本', 20, 96],
      ['玩具', 39, 199],
    ],
  },
  {
    name: '医疗',
    emoji: '💊',
    color: 0xffe57373,
    share: 4,
    items: [
      ['药品', 18, 120],
      ['体检', 280, 680],
    ],
  },
  {
    name: '住房',
    emoji: '🏠',
    color: 0xff8d6e63,
    share: 5,
    items: [
      ['物业费', 320, 360],
      ['水电燃气', 160, 420],
      ['房贷', 5800, 5800],
    ],
  },
  {
    name: '娱乐',
    emoji: '🎬',
    color: 0xff7986cb,
    share: 6,
    items: [
      ['电影', 45, 110],
      ['门票', 60, 240],
    ],
  },
  {
    name: '人情',
    emoji: '🎁',
    color: 0xffffb74d,
    share: 3,
    items: [
      ['红包', 200, 800],
      ['礼物', 100, 360],
    ],
  },
  {
    name: '其他支出',
    emoji: '🧾',
    color: 0xff90a4ae,
    share: 4,
    items: [
      ['快递', 8, 25],
      ['洗车', 30, 50],
    ],
  },
]

/**
 * 70 + 10 + 20 makes 100. The wage is fixed at 12500, the same sum that tellWages() enters, so
 * change both together.
 */
export const incomes: Category[] = [
  { name: '工资', emoji: '💰', color: 0xff66bb6a, share: 70, items: [['月薪', 12500, 12500]] },
  { name: '奖金', emoji: '🏆', color: 0xffffca28, share: 10, items: [['项目奖金', 1000, 5000]] },
  {
    name: '其他收入',
    emoji: '🧧',
    color: 0xff26a69a,
    share: 20,
    items: [
      ['闲置转让', 30, 400],
      ['利息', 12, 90],
    ],
  },
]
