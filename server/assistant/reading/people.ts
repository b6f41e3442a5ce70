import { type Names, wordsOf } from './vocabulary.ts'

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

const writer = '我们?|咱们?|俺们?|大家|自己'
const spouses: Names = {
  ...{ 老公: '丈夫', 老婆: '妻子 媳妇', 爱人: '先生 对象', 老伴: '', 老头子: '' },
  ...{ 孩子爸: '孩子他爸 宝宝爸爸 宝爸', 孩子妈: '孩子他妈 宝宝妈妈 宝妈' },
}
const kids: Names = {
  ...{ 宝宝: '宝贝 娃 娃娃 孩子 小家伙 崽崽 崽 囡囡', 儿子: '', 女儿: '闺女 姑娘 小女' },
  ...{ 大宝: '', 二宝: '', 小宝: '', 老大: '', 老二: '' },
}
const pets: Names = { 猫咪: '猫 小猫', 狗狗: '狗 小狗', 兔子: '兔兔', 仓鼠: '' }
const relatives: Names = { 爸爸: '爸 老爸 父亲', 妈妈: '妈 老妈 母亲', 外公: '姥爷', 外婆: '姥姥' }

/** Relatives are known by how their word ends: 大舅哥, 孙女婿, 堂弟. */
const kin =
  '(?!老干妈)(?<![饼肉麻])[干大小老二三四表堂外姥太亲岳儿女阿]{0,2}' +
  '(?:爸|妈|嬷|丈人|丈母娘|爹|老爷子|(?<![新姑])娘|爷|奶奶|姥姥|公公|外公|婆|叔|婶|伯|姑|姨|舅|哥|姐|弟|妹|嫂|侄|甥|(?<=外)孙|孙(?=[子女])|媳|婿|妯娌|连襟|父母|亲家|[父母](?=亲(?!节))|岳[父母])' +
  '(?:[爸妈爷奶孙婆叔婶伯姑姨舅哥姐弟妹嫂媳婿]|[父母夫子女妇亲公儿](?![乳婴司园里斤交]))*'
const surname = '[王李张刘陈赵吴徐朱何郭罗宋郑谢韩冯董曹邓许沈彭吕蒋蔡贾魏薛潘杜汪姚谭廖邹陆郝崔邱秦顾孟杨周林胡孙马高唐曾余田任姜范郝孔康侯尹黎乔贺赖龚]'
const helper =
  `${surname}?(?:医生|[兽牙校中]医|大夫|护士|老师|班主任|教练|师傅|经理|主任|导师)|[园校店院科]长|司机|店[员主家]|[买卖]家(?![电居具政庭])|房东|老板娘?|领导|公司|单位|学校|政府|银行|平台|商家|客户|[顾租房]客|客人|家长|[卖收修送]\\p{L}{1,2}的(?=[说来收给找大师老多少赔，]|$)|保险(?=公司|赔)|` +
  '阿姨|保姆|月嫂|育儿嫂|保洁|钟点工|工人|工头|甲方|货主|员工|护工|徒弟|[木瓦铁]匠'
const stranger =
  `他们?|她们?|同[事学桌行寝屋楼]|学生|孩子们|\\p{L}友(?![圈谊好])|闺蜜|发小|老?姐妹们?|哥们|[学班]长|邻[居座]|街坊|对门|对过儿?|隔壁|那[家户](?![店餐饭超公酒])|楼[上下](?=大[爷妈伯叔]|阿姨|奶奶|爷爷)|人家|别人|有人|对方|亲戚|病人|\\d床|患者|(?:小两口|两口子|夫妻|[男女]孩)|[男女](?:生|的(?=\\p{L}))|小伙子?|女士|主播|选手|运动员|(?<!我)(?:冠军|第.名)(?=[跑游骑走用])|明星|网红|博主|村民|骗子|老乡|相亲对象|(?:前|未婚)[夫妻任]|老?太太|大[爷妈叔婶娘]|` +
  `${surname}(?:总|先生|阿?姨|[叔哥姐婶嫂伯]|大[爷妈哥姐]|奶奶|爷爷)|${surname}家(?=的)|[老小]${surname}(?![梅末萝子])`

/** Whoever is called so is near. */
const nickname = '阿(?![姨胶里迪司莫嬷公婆爷妈爸叔伯姑舅哥姐妹弟嫂])\\p{L}'

/** 我家宝宝, 同事的女儿 */
const possessive = /^家?的?小?$/
const together = /^(?:[和跟与、]|还有)$/
/** Nobody stands at the head of a clause behind one of these: 给奶奶买药 */
const verb = /同(?![组班村屋校])|[给陪和跟与带帮替送看接找请问叫让对向为去到在把被比从用买付交花了过有是想来约见教喂哄抱打做写收敬领扶背劝欠奖励托借赔赏还]/
const heard = /^.{0,8}?(?:因为|听说|据说|看见|看到|发现)/
const says = /^(?:还|又|也|都)?(?:说|讲|夸|告诉)/

/** Finds who is spoken of. */
export class People {
  private readonly anybody: RegExp
  private readonly names: Map<string, string>
  readonly isChilds: boolean

  constructor({ child, children }: Family) {
    this.isChilds = child !== undefined
    const called = Object.fromEntries([...children, child].filter(Boolean).map((name) => [name, '']))
    const ours = { ...kids, ...pets, ...called }
    // In a child's calendar whoever is called a child is this one.
    const isOwn = (name: string) => name === child || (this.isChilds && name in kids)
    const names = wordsOf({ ...spouses, ...ours, ...relatives })
    this.names = new Map(names.map(([word, name]) => [word, isOwn(name) ? '' : name]))
    const known = { stranger, writer, spouse: `${anyOf(spouses)}|${nickname}`, child: anyOf(ours), helper, relative: kin }
    const groups = Object.entries(known).map(([circle, words]) => `(?<${circle}>${words})`)
    this.anybody = new RegExp(['大姨妈', ...groups].join('|'), 'gu')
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
      if (last && word === '自己') continue
      if (last && possessive.test(between)) people.splice(-1, 1, /[校司位]$/.test(word) ? { ...last, end: person.end } : belonging(last, person))
      else if (last && together.test(between)) people.splice(-1, 1, nearer(last, person))
      else people.push(person)
    }
    return people
  }

  /** What somebody's values are called by, a baby's milk by nobody; undefined for those that don't belong here. */
  calledBy(person: Person | undefined, isBabys: boolean) {
    if (person?.circle === 'stranger' || person?.circle === 'helper') return undefined
    if (!person || isBabys) return ''
    return this.isChilds && person.circle === 'writer' ? undefined : person.name
  }
}

/** Who does or has what a clause tells, of all who are named there; nobody if it doesn't say. */
export function headOf(clause: string, people: Person[], from = 0): Person | undefined {
  const [first, second] = people
  if (!first) return undefined
  // 药钱是我哥付的
  if (clause[first.start - 1] === '是' && clause.endsWith('的')) return first
  if (isDoneTo(clause.slice(from, first.start))) return undefined
  const told = clause.slice(first.end, first.end + 10)
  if (describes.test(told)) return second && /的$/.test(clause.slice(0, second.start)) ? second : undefined
  if (!says.test(told)) {
    // 公司年会别人中了奖
    const isPlace = first.circle === 'helper' && second && !isDoneTo(clause.slice(first.end, second.start))
    return isPlace ? second : first
  }
  // 医生说血压有点高 is about the patient.
  if (second && !isDoneTo(clause.slice(first.end, second.start).replace(says, ''))) return second
  return first.circle === 'helper' ? undefined : first
}

/** 朋友推荐的牙医 is no friend, but 妈妈今天量的血压 is hers. */
const describes = /^(?!家?的|给.{1,5}的|.{0,6}(?:[天在上年][的]|[量测称付交出种养欠给发送寄开]的))[^，\d被把了]{1,7}的(?=\p{L})/u

/** Whether somebody else's words are told: 店员说要299元 */
export const isQuote = (clause: string, people: Person[]) =>
  /^说|说[只要得]/.test(clause) || people.some(({ circle, end }) => circle !== 'writer' && /^.{0,2}(?:(?<!小)说|讲|夸|告诉)/.test(clause.slice(end, end + 10)))

const isDoneTo = (before: string) => verb.test(before.replace(heard, ''))

/** What belongs to us is ours: 我妈, 宝宝爷爷. Somebody else's child isn't. */
const belonging = (owner: Person, person: Person): Person => ({
  ...person,
  circle: isOurs(owner) ? person.circle : 'stranger',
  start: owner.start,
})

const nearer = (one: Person, other: Person): Person => ({
  ...(circles.indexOf(other.circle) < circles.indexOf(one.circle) ? other : one),
  start: one.start,
  end: other.end,
})

/** One household, one purse. */
export const isOurs = ({ circle }: Person) => circle === 'writer' || circle === 'spouse' || circle === 'child'

/** Whose money is another purse's. */
export const isOther = (person?: Person) => person?.circle === 'relative' || person?.circle === 'stranger'

const anyOf = (names: Names) =>
  wordsOf(names)
    .map(([word]) => word)
    .sort((one, other) => other.length - one.length)
    .join('|')
