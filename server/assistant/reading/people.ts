import { anyOf, type Names, wordsOf } from './vocabulary.ts'

/** Who is known by name where the words were written. */
export interface Family {
  children: string[]
  /** Whose calendar it is, if it is a child's. */
  child?: string
}

/** The nearest first. Helpers serve us or pay us; what else they do is their own affair. */
const circles = ['writer', 'spouse', 'child', 'relative', 'helper', 'stranger'] as const
type Circle = (typeof circles)[number]

export interface Person {
  circle: Circle
  /** What the person's values are called by: the writer's need no name, nor do a child's in its own calendar. */
  name: string
  /** 他 and 她 are whoever was named before, 自己 is whoever acts. */
  isPronoun: boolean
  start: number
  end: number
}

const writer = anyOf('我们? 咱们? 俺们? 大家 自己')
const spouses: Names = {
  ...{ 老公: '丈夫', 老婆: '妻子 媳妇', 爱人: '先生 对象', 老伴: '', 老头子: '' },
  ...{ 孩子爸: '孩子爸爸 孩子他爸 孩儿他爸 宝宝爸爸 宝爸', 孩子妈: '孩子妈妈 孩子他妈 孩儿他妈 宝宝妈妈 宝妈' },
}
const kids: Names = {
  ...{ 宝宝: '宝贝 娃 娃娃 孩子 小家伙 崽崽 崽 囡囡', 儿子: '', 女儿: '闺女 姑娘 小女' },
  ...{ 大宝: '', 二宝: '', 小宝: '', 老大: '', 老二: '' },
}
const pets: Names = { 猫咪: '猫 小猫', 狗狗: '狗 小狗', 兔子: '兔兔', 仓鼠: '' }
const relatives: Names = { 爸爸: '爸 老爸 父亲', 妈妈: '妈 老妈 母亲', 外公: '姥爷', 外婆: '姥姥', 哥哥: '哥', 姐姐: '姐', 弟弟: '弟', 妹妹: '妹' }
/** In a child's calendar these write, or are the writer's spouse, and 你 is the child. */
const parents = anyOf('爸爸妈妈 妈妈爸爸 爸妈 老?爸爸? 老?妈妈? 父亲 母亲')
const addressed = '(?<!生[完下了]?)你'

/** Relatives are known by how their word ends: 大舅哥, 孙女婿, 堂弟 */
const relative =
  '[干大小老二三四表堂外姥太亲岳儿女]{0,2}' +
  anyOf(
    '爸 妈 丈人 丈母娘 爹 老爷子 娘 爷 奶奶 姥姥 公公 外公 婆 叔 婶 伯 姑 姨 舅 哥 姐 弟 妹 嫂 侄 甥 孙[子女] 外孙 媳 婿 妯娌 连襟 父母 ' +
      '父亲 母亲 亲家 岳[父母]',
  ) +
  '(?:奶奶|[爸妈爷孙婆叔婶伯姑姨舅哥姐弟妹嫂媳婿父母夫子女妇])*'
const surname =
  '[王李张刘陈赵吴徐朱何郭罗宋郑谢韩冯董曹邓许沈彭吕蒋蔡贾魏薛潘杜汪姚谭廖邹陆郝崔邱秦顾孟杨周林胡孙马高唐曾余田任姜范孔康侯尹黎龚]'
const helper =
  `${surname}?${anyOf('[兽牙校中]?医生? 大夫 护士 老师 教练 师傅 经理 主任 导师')}|` +
  anyOf(
    '[园校店院科]长 司机 店[员主家] [买卖]家 房东 老板娘? 领导 公司 单位 学校 银行 保险公司 政府 平台 商家 客户 [顾租房]客 客人 家长 ' +
      '收[废破]\\p{L}的 阿姨 保姆 [月育]儿?嫂 保洁 钟点工 工[人头] [员护]工 徒弟 木匠',
  )
const stranger = anyOf(
  '他们? 她们? 其他人 [别有]人 人家 对方 亲戚 同[事学桌行屋] 室友 学生 孩子们 \\p{L}友 闺蜜 发小 姐妹们 哥们 班长 邻[居座] 街坊 对门 隔壁 ' +
    '那家 病人 患者 两口子 夫妻 [男女][孩生士] 小伙子? 主播 选手 运动员 冠军 第.名 明星 网红 老乡 前[夫妻任] 老?太太 大[爷妈叔婶娘] ' +
    `${surname}(?:总|先生|阿?姨|[叔哥姐婶嫂伯]|大[爷妈哥姐]|奶奶|爷爷) ${surname}家(?=的) [老小]${surname}(?![子女])`,
)
/** Words that only sound like people. */
const lookalikes = anyOf(
  '大姨妈 老干妈 麻婆 老婆饼 [父母]亲节 新娘 其他(?!人) 友[好谊] 朋友圈 那家[店餐饭超] 卖家电 吉他 ' +
    '(?:公司|单位|学校|银行)(?:门口|楼下|食堂|旁边|附近|对面) 医[院保药]',
)

/** Told apart from another child. */
const isSibling = /^(?:[大二小]宝|老[大二])$/

/** 我家宝宝, 同事的女儿 */
const possessive = /^家?的?$/
const together = /^(?:[和跟与、]|还有)$/
/** Nobody stands at the head of a clause behind one of these: 给奶奶买药 */
const verb = /[给陪和跟与带遛帮替送看接找请问叫让对向为去到在把被比从用买付交花了过有是想来约见教喂哄抱打做写收敬领扶背劝欠奖励托借赔赏还]/
const says = /^[还又也都]?(?:说|讲|告诉)/

/** Finds who is spoken of. */
export class People {
  private readonly anybody: RegExp
  private readonly names: Map<string, string>
  readonly isChilds: boolean

  constructor({ child, children }: Family) {
    this.isChilds = child !== undefined
    const known = Object.fromEntries([...children, child].filter(Boolean).map((name) => [name, '']))
    const ours = { ...kids, ...pets, ...known }
    // In a child's calendar whoever is called a child is this one.
    const isOwn = (name: string) => name === child || (this.isChilds && name in kids && !isSibling.test(name))
    const names = wordsOf({ ...spouses, ...ours, ...relatives })
    this.names = new Map(names.map(([word, name]) => [word, isOwn(name) ? '' : name])).set('你', '')
    const patterns = {
      ...{ lookalikes, stranger, writer, spouse: [...called(spouses), ...(this.isChilds ? [parents] : [])].join('|') },
      ...{ child: [...called(ours), ...(this.isChilds ? [addressed] : [])].join('|'), helper, relative },
    }
    const groups = Object.entries(patterns).map(([circle, words]) => `(?<${circle}>${words})`)
    this.anybody = new RegExp(groups.join('|'), 'gu')
  }

  /** In the order of the text; 我妈 and 爸爸和我 are one. */
  findIn(text: string): Person[] {
    const people: Person[] = []
    for (const { 0: word, index: start, groups } of text.matchAll(this.anybody)) {
      const circle = circles.find((circle) => groups![circle])
      if (!circle) continue
      const name = circle === 'writer' ? '' : (this.names.get(word) ?? word)
      const person = { circle, name, isPronoun: /^[他她]$|自己/.test(word), start, end: start + word.length }
      const last = people.at(-1)
      const between = last ? text.slice(last.end, start) : '，'
      const isPair = !between && last?.circle === 'relative' && circle === 'relative'
      if (last && (isPair || together.test(between))) people.splice(-1, 1, this.nearer(last, person))
      else if (last && possessive.test(between)) people.splice(-1, 1, belonging(last, person))
      else people.push(person)
    }
    return people
  }

  private nearer(one: Person, other: Person): Person {
    const [first, second] = [one, other].map(({ circle }) => (this.isChilds && circle === 'child' ? -1 : circles.indexOf(circle)))
    return { ...(second! < first! ? other : one), start: one.start, end: other.end }
  }

  /** What somebody's values are called by, a baby's milk by nobody; undefined for those that don't belong here. */
  calledBy(person: Person | undefined, isBabys: boolean) {
    if (person?.circle === 'stranger' || person?.circle === 'helper') return undefined
    if (!person || (isBabys && !isSibling.test(person.name))) return ''
    return this.isChilds && person.circle === 'writer' ? undefined : person.name
  }
}

/** Who does or has what a clause tells, of all who are named there; nobody if it doesn't say. */
export function headOf(clause: string, people: Person[], from = 0): Person | undefined {
  let head: Person | undefined
  for (const person of people) {
    if (verb.test(clause.slice(from, person.start))) break
    const behind = clause.slice(person.end, person.end + 10)
    const [said = ''] = says.exec(behind) ?? []
    const isMentioned = describes.test(behind)
    if (!isMentioned) head = person
    // 医生说血压有点高 is about the patient, and 公司年会别人中了奖 about others.
    if (!isMentioned && !said && person.circle !== 'helper') break
    from = person.end + said.length
  }
  return head
}

/** 朋友推荐的牙医 is no friend, but 妈妈今天量的血压 is hers. */
const describes = /^(?!的|家的)[^，\d了给量]{1,7}的/

/** Whose words are told: 妈妈打电话说 */
export const speakerIn = (clause: string, people: Person[]) =>
  people.find(({ circle, end }) => circle !== 'writer' && /^[^，\d]{0,5}(?:说|讲|告诉)/.test(clause.slice(end, end + 10)))

/** What belongs to us is ours: 我妈, 宝宝爷爷. Somebody else's child isn't, and 小满爸爸 is the writer's husband. */
function belonging(owner: Person, person: Person): Person {
  const isParent = /^(?:爸爸|妈妈)$/.test(person.name)
  const circle = isParent ? (owner.circle === 'child' ? 'spouse' : 'relative') : person.circle
  // 学校老师
  const isTheirs = !isOurs(owner) && !(owner.circle === 'helper' && person.circle === 'helper')
  return { ...person, circle: isTheirs ? 'stranger' : circle, start: owner.start }
}

/** One household, one purse. */
export const isOurs = ({ circle }: Person) => circle === 'writer' || circle === 'spouse' || circle === 'child'

/** Whose money is another purse's. */
export const isOther = (person?: Person) => person?.circle === 'relative' || person?.circle === 'stranger'

/** The longest first. */
const called = (names: Names) =>
  wordsOf(names)
    .map(([word]) => RegExp.escape(word))
    .sort((one, other) => other.length - one.length)

const anyChild = new RegExp(called(kids).join('|'))

/** Whether a text may be about a child whose name it doesn't say: 宝宝长牙了 */
export const isAboutChild = (text: string) => anyChild.test(text)
