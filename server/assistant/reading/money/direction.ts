/** Who gives, if it isn't the writer. */
const others =
  '爸爸?|妈妈?|爷爷|奶奶|公公|婆婆|外公|外婆|姥爷|姥姥|姑姑?|姑妈|姨妈?|阿姨|舅舅?|舅妈|叔叔?|婶婶?|伯伯?|伯母|嫂子?|哥哥?|姐姐?|姐夫|弟弟?|妹妹?|' +
  '老公|老婆|老板|领导|公司|单位|学校|政府|银行|朋友|邻居|闺蜜|同学|同事|亲戚|收废品的|客户|对方|平台|商家|店家|他们?|她们?|有人|儿子|女儿'
const relatives = '爸妈爷奶公婆外姥姑姨舅叔哥姐弟妹老朋同侄表堂家儿女'
const me = `我们?(?![${relatives}们])`
const us = `(?:${me}|咱|宝宝|宝贝|娃|孩子|儿子|女儿|闺女|大宝|二宝|小宝)`
const hand = '[给发包塞转打寄汇奖还赔]'

const fromOthers = new RegExp(
  `(?<!给.{0,4}|[和跟替帮为请去在到])(?:${others})(?:来\\S{0,8}?)?(?:又|也|都|还|刚|今天|昨天|早上|晚上|中午|偷偷|悄悄|一共|终于|群里)*${hand}`,
)
const toUs = new RegExp(`给${us}`)
const toMe = new RegExp(`给了?${me}`)
const toSomebody = /给[^了的\s\d一二三四五六七八九十]/

const toHelpers =
  /(?:阿姨|保姆|月嫂|钟点工|保洁|司机|师傅|员工|工人|育儿嫂).{0,5}(?:工资|薪水|奖金|红包)|(?:老板|师傅|司机|医生|摊主|店家?).{0,4}收(?!到)/
const earned =
  /收到|收了(?!我)|收[房租款礼]|收入|领了|领到|领取|到账|入账|进账|赚|挣|卖[了掉出得]|退款|退了|退回|退货|返现|报销|中奖|中了|利息|分红|奖学金|稿费|提取|拿到|抢到|抢了|补贴|赢了|捡到|分到|收益|实发|赔了?我|[向跟找问].{1,4}借/
const spent = /花[了掉费]|[买付交充缴捐罚租请]|消费|支出|还(?:了|款)?(?:信用卡|花呗|房贷|车贷|贷款)|随礼|随了|份子|礼金|收了我/
const wages = /工资(?!卡)|加班费|薪水|薪资|月薪|奖金|年终奖|津贴|养老金|退休金/
const gifts = /红包|压岁钱|生活费|零花钱/g

const relative = `[大小表堂]?(?:${others}|侄[子女儿]|外甥女?)`
const bare = new RegExp(`^(?:${relative}[和、\\s]?){0,4}家?\\s*[¥￥]?[\\d.,一二两三四五六七八九十百千万元块钱毛角]+$`)

/** Nothing but a sum, and perhaps who gave or got it: 舅舅666元 */
export const isBare = (words: string) => bare.test(words)

/** Whether the words up to a sum tell of money that came in; undefined if they don't say. */
export function isReceived(words: string): boolean | undefined {
  if (toHelpers.test(words) || /[买花]|[自实]付/.test(words)) return false
  if (fromOthers.test(words)) return toUs.test(words) || !toSomebody.test(words)
  if (earned.test(words) || wages.test(words)) return true
  if (spent.test(words)) return false
  if (toMe.test(words)) return true
  // A gift was received unless somebody gave it: 生日红包, but 给侄子包了红包.
  const besides = words.replaceAll(gifts, '')
  return besides === words ? undefined : !/[给包发塞送转]/.test(besides)
}
