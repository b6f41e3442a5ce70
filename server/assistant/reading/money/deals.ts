import { anyOf, saysAny } from '../vocabulary.ts'

/** They only look like one of the verbs. */
const others =
  '奖励自己 花生 收[拾纳据藏废] [丰吸]收 领[导带] 外卖 卖的 卖[家场] 上交 发[烧现票型展财糕热膜] [理头沙出开批洗护染烫]发 退[烧休热] 不退 换了?尿'
/** Whoever does one of these pays, gets, or hands money to somebody; what is taken of us we pay, whoever does it. */
const verbs = {
  costs: '[问跟向找]我借 收了?我 收(?!到).{0,3}费 [校园院馆店]收(?!到) [才只就来]收',
  gains:
    '[向跟找问从].{1,4}借 收到[^，\\d]{0,6} 收 领 赚 挣 赢 中了 抽中 抢[到了] 报销 报[下回]来? 租出去 卖给? [到进入]账 [拿捡]到 返现 理赔 分红 利息 ' +
    '营业额 流水 [转还退打发寄][回过]?来 (?<!\\d)[+＋](?=\\d)',
  spends:
    '发出去 花 进货 吃饭 加满 买 付 交 充值? 缴 捐 罚 租了 请 垫 掏 出了 支出 消费 随 输 亏 加油(?:，?加)? 下单 入手 拿下 首付 月供 ' +
    '被.{0,6}骗 [换做办订报修配剪]了 还了?(?:款|信用卡|花呗|[房车]贷) (?<!\\d)[-－](?=\\d)',
  gives: '给 送 奖励 奖(?=了|[他她]) 转 寄 汇 塞 赔 赞助 资助 孝敬 借 还(?=了|清|钱|给?[我他她]|$) [包封](?=了|个|给) 发 打(?=[钱款给到]|了\\d) 退',
}
const groups = Object.entries(verbs).map(([kind, words]) => `(?<${kind}>${anyOf(words)})`)
const anyVerb = new RegExp([anyOf(others), ...groups].join('|'), 'g')

/** What one is paid for work, or without it. */
export const wages = saysAny(
  '工资(?!卡) 兼职 外快 加班费 薪水 薪资 [月年]薪 奖金 年终奖 季度奖 全勤奖 稿费 监考费 讲课费 绩效 劳务费 补偿 佣金 奖学金 补[贴助] ' +
    '津贴 低保 养老金 退休金 抚养费 过节费 工钱 公积金',
)
/** 用完红包18元 is a price. */
export const gifts = /(?<!用[了完]?)红包|压岁钱|生活费|零花钱/
/** These helpers pay us, the others are paid. */
export const payers = /^收|公司|单位|老板|领导|主任|经理|平台|政府|客|买家|家长/

export function lastDeal(text: string) {
  const kinds = Object.keys(verbs) as (keyof typeof verbs)[]
  const deals = [...text.matchAll(anyVerb)].flatMap(({ 0: verb, index, groups }) => {
    const kind = kinds.find((kind) => groups![kind])
    return kind ? { verb, kind, start: index, end: index + verb.length } : []
  })
  return deals.at(-1)
}

/** 买手机壳, 打车去火车站, 配钥匙 and 饭卡, but not 买大了, 买菜喂奶, 买mate60, 配方奶, 配速, 办公室 or 打卡 */
const mayCost = new RegExp(
  `${anyOf(
    '(?:(?<!说)买[了咗]?(?!菜)|打车[去到回送])[^，\\d了码]{1,6}(?<![a-zA-Z]$|(?:喂奶|[喂喝穿走坐队量房读跳])\\s*) 打车打了 押金 超市 购物 淘宝 京东 拼多多 ' +
      '(?!配[方速]|续[航杯]|报告|剪指)[办订报修配剪寄租续][^，\\d号室]{1,3} (?<![打投])[费票卡]',
  )}(?=[\\s，]|$)`,
  'g',
)

/** 给宝宝打了疫苗: nobody is given money. */
const caring = /^给[^，\d了]{2,5}了/

/** Where a verb ends that tells of money, or may: 配钥匙; 0 if there is none. */
export function endOfDeal(text: string) {
  const { start = 0, end = 0 } = lastDeal(text) ?? {}
  const found = [...text.matchAll(mayCost)].at(-1)
  return Math.max(caring.test(text.slice(start)) ? 0 : end, found ? found.index + found[0].length : 0)
}
