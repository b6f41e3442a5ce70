const number = '[\\d一二两三四五六七八九十]'

/** 了 within a clause tells what is done; at its end it only says that something is different now. */
const done = /(?<![为除忘极躺摆挂放])了(?!$|[吧吗呢？?”"])/
export const isDone = (clause: string) => done.test(clause)

const anyOf = (groups: Record<string, string>) => new RegExp(Object.values(groups).join('|'))

/** Not even what is done there has happened. */
const unreal = anyOf({
  supposed:
    '如果|(?<!主)要是(?!不是)|假如|(?<![\\d一二三四五六七八九十百千])万一|等(?!了).{1,8}(?:再|就(?!.*了))|攒够|(?<!出)差一?点|险些|梦[见到]',
  heard: '得先|许了(?!.{0,2}愿)|听说|据说|网上说|新闻|(?:电视|[直转]播|视频)里',
  compared: '相当于|汇率|票房|[房油]价|看了一[款件条套双辆]',
  kept: '藏.{1,4}里了|[存攒](?:下|\\S{0,3}了)(?!.{0,9}[买花卖的])|提醒[我自]|(?<!难)忘(?!不了)',
})
/** Not done yet, unless something was done after all: 想喝奶茶，就点了一杯. */
const planned = anyOf({
  wished: '(?<![没冥理思感幻联])想(?![不想念起])|希望(?!小学|$)|争取|看[到中上](?![医去])|相中|瞄上|盯上|购物车|舍不得',
  meant:
    '打算|计划(?!外)|原定|准备|本来|原本|目标|考虑|约好|说好|等[有着]|将来|记得|再买|还没|[明后]天(?!的)|下个?(?:周|星期|月)(?!的)|后[再才]?[付交给]|前[付交]',
  due: '(?<![主只必紧]|(?<!体)重)要(?!不是|么|紧|回来|到)|该|必须|至少|得(?=\\d|[一二三四五六七八九十]{2})|(?<=^|[我你他她们就还也都又总非前后下天月年])得(?!了|到|过|很|[上下去来])',
  possible: '可以|(?<![功性只才智节不])能(?![量力源干不])|估计|预计|少说|(?:试用期|面试.{0,4}工资)(?!.*到账)',
  advised:
    '建议|推荐(?!的)|最好(?![吃喝看玩用的])|劝|催|许诺|承诺|答应|忽悠|推销|(?<![元块钱\\d])让(?!师傅|.{1,9}[量测称])',
  refused: '(?<![特分个级性区])别(?![人墅的处克])|不(?:[用必让肯许准愿]|同意)|太[贵高]|嫌.{0,9}贵',
  usual: '每个?[天周月晚年]|(?:[高低大小]于|超过)(?=\\d|高压)|[欠标写]着|挂网上',
})
/** 没喝够8杯水 */
const missed = new RegExp(`[没未](?!变|怎么)[^了\\d]{0,3}?(?:${number}|半)`)
export const isPlan = (clause: string) =>
  unreal.test(clause) || missed.test(clause) || (planned.test(clause) && !isDone(clause))

/** 活动价99元, 菜单上一份牛排328元 */
const price = new RegExp(
  `(?:(?<![原折特差单报开要叫完好了])价(?:只要?|才|[是为格])*|[单签牌窗柜架台][上里]\\D{0,12}|价签)${number}`,
)
export const isPrice = (clause: string) => price.test(clause) && !isDone(clause)
/** 一个月3000元 */
const rate = new RegExp(
  `(?<![第今新])一(?:天|年|个(?:月|季度|学期)|[节堂次])(?![的级]|花|营业|流水|收入)\\D{0,8}${number}`,
)
export const isRate = (clause: string) => rate.test(clause) && !isDone(clause)
/** 门票一张160元 */
const each = new RegExp(`一[张个件条份位套斤]\\D{0,3}${number}`)
export const isEach = (clause: string) => each.test(clause) && !isDone(clause)

const longAgo = new RegExp(
  `(?<![比有交付还])(?:去年|前年|上个?(?:周|星期|礼拜|月|学期)|小时候|去世前|年轻时|当[年时]|以前|从前|那时候?|[中学轻]时|(?:${number}|几)个?[年月周]前)(?!的)`,
)
const today = /今|这(?!时)|昨|现在|刚|后来|终于/
export const isToday = (clause: string) => today.test(clause)
export const isLongAgo = (clause: string) => longAgo.test(clause) && !today.test(clause)

/** A week or longer; 这周六 and 这个月的房租 are none. */
const period =
  /(?:[这本]个?(?:周|星期)(?![一二三四五六日天末](?!共))|[这本]个?(?:礼拜|月|学期|季度)|[这近][两几三半]个?[年月周]|半个?[年月]|今年(?!新)|全年|累计|[年月周]下来|以来|为止|已经花)(?!的)/
export const isPeriod = (clause: string) => period.test(clause) && !clause.includes('第')

/** Whoever says how it is now has done with plans: 目标体重55公斤，现在60公斤 */
const now = new RegExp(`(?:现在|今[天年早晚]|目前|实际)[是为有只才]?${number}|结果|终于`)
export const isNow = (clause: string) => now.test(clause)

const deal = '[买要跟收拿借给付订报换签抢办谈理中交还缴充拍选修做到发]'
/** How a deal ended, told behind it: 死活没要, 退回去了, 看看就走了, 下周再买. */
const refused = anyOf({
  not: `^(?!说|医保|保险).{0,8}(?:[没不别][想能]?(?:舍得)?(?:${deal}|到[账手]|舍得|同意|答应|下手|下单)[成上他她]?|舍不得.?|[买付]不起|拒绝|放弃|(?<!没)忍住|算了|缓缓|再说|犹豫|考虑.{0,9})[了吧]?$`,
  still: `(?:一直|迟迟|始终|还)没(?:退|去|下来|${deal}).{0,2}$|没(?:动静|消息|心动|去$)`,
  undone:
    '反悔|否决|作废|改期|秒没|换了?一家|全额退款|(?:[退还送推塞]回去?|放[下回]|删掉?|取消|拦住|[看嫌贵转扭拍].{0,9}(?:走开?|溜))了?$|[塞退放挂]回(?!来)\\D{0,8}$|还[他她]了?$|^[^\\d元块钱]*还给[^我\\d元块]{1,4}了?$|走人$',
  lost: '[交还]给?了?(?:警|民警|失主|人家|保安)|丢了$|找到了$|泡汤|上当|没(?![想睡累])\\S[上到着成进]去?$',
  unwanted: '[元块]\\S{0,6}[没不]肯?[收要]$|不值|没有?[我咱]|纠结|^太贵了?$|没.{0,3}钱$|钱不够',
  later:
    '^(?:估计|预计|说)?(?:下(?:个?[周月]|次)|明[天年]|后天|改天|回头|过(?:几天|阵)|年底)\\D{0,4}(?:[发交付买给办订换修]|到账)(?!了)\\D{0,3}$|前[付交]$',
})
export const isRefused = (clause: string) => refused.test(clause)
/** 就买了一套 */
const accepted = anyOf({
  done: `^.{0,5}(?:${deal}[清完好成掉]?了|[收拿]下|[转付交打]过去|给过?钱|没忍住|下单|入手|到[账手]|扣款?)了?(?:一.|钱)?$`,
  finished: `^.{0,3}${deal}完`,
})
/** Even what was paid came back. */
const undone = /^\D{0,8}(?:[退还转]给?我|[退还]回来|退货?|退款)了$/
export const decisionIn = (clause: string) =>
  undone.test(clause)
    ? 'undone'
    : refused.test(clause)
      ? 'refused'
      : accepted.test(clause) && !unreal.test(clause)
        ? 'accepted'
        : undefined

/** No refusal takes that back. */
const paid = /[买花付交卖领赚]了/
export const isPaid = (clause: string) => paid.test(clause)

/** 拍了, but 太贵了 adds nothing. */
const news = /(?<!太.{1,3}|[算够])了/
const saysNothing = /[\d.\s一二两三四五六七八九十百千万多]|[元块]钱?|[才就要大概只呢]/g
/** Whether a clause has a word or two beside its number: 首付两百万元 */
export const isMereSum = (clause: string) => !clause.replaceAll(saysNothing, '')
export const isShort = (clause: string) => !news.test(clause) && clause.replaceAll(saysNothing, '').length < 3
