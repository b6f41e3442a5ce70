import { headOf, type People, type Person } from './people.ts'
import { saysAny } from './vocabulary.ts'

/** Who is meant by what a clause tells. */
export interface Cast {
  /** All who are named, in the order of the text; 他 is whoever was named before. */
  people: Person[]
  /** Whoever does or has what it tells; missing where it doesn't say. */
  head?: Person
  /** Whoever acts, even if only named before; the writer, if missing. */
  subject?: Person
  /** Whoever is ill, measured or cared for, whatever others do meanwhile; the writer, if missing. */
  patient?: Person
  /** The child that is spoken of. */
  child?: Person
}

interface Memory extends Cast {
  text: string
  named?: Person
  /** 外婆哄宝宝睡，睡了9个小时 */
  cared?: Person
}

/** Remembers, from clause to clause, who acts and who is ill or measured. */
export function followPeople(people: People) {
  const owner: Person | undefined = people.isChilds ? { circle: 'child', name: '', isPronoun: false, start: 0, end: 0 } : undefined
  let last: Memory = { people: [], text: '' }
  return (text: string, isNew: boolean): Cast => {
    if (isNew) last = { people: [], text: '', named: last.named, patient: last.patient, child: owner }
    const actor = last.subject
    let named = last.named
    const known = last.named ?? owner
    const found = people.findIn(text).map((person) => {
      const { circle, start, end, isPronoun } = person
      // 今天自己走了500米 is told of the child in its calendar.
      const self = actor ?? owner
      // 宝宝满月，外婆给他包了红包: nobody gives himself.
      const third = named?.end === start - 1 && text[start - 1] === '给' ? known : named
      const meant = isPronoun ? (circle === 'writer' ? self : third) : undefined
      if (isThird(person)) named = meant ?? person
      return { ...(meant ?? person), start, end }
    })
    const head = headOf(text, found)
    if (head && isThird(head)) named = head
    const cared = found.findLast(({ start }) => caring.test(text.slice(0, start)))
    const sleeper = text.includes('睡') ? last.cared : undefined
    const isTaught = cared && (teaching.test(text.slice(0, cared.start)) || text[cared.end] === '去')
    const doer = head && isTaught ? cared : head
    // In a child's calendar what we do isn't told of the child.
    const ours = found.find(({ circle }) => circle === 'writer')
    const subject = head?.circle === 'helper' ? ours : (doer ?? sleeper ?? (isOccasion(last.text) ? undefined : actor))
    const near = found.findLast((person) => person.circle !== 'helper' && !isNurse(person, text, people)) ?? last.patient
    const ill = near ?? (owner || actor?.circle === 'stranger' ? undefined : actor)
    const patient = bodily.test(text) ? ill : isNew ? undefined : last.patient
    const child = found.findLast(({ circle }) => circle === 'child') ?? last.child
    // Who takes a child along sleeps, too: 带孩子睡的，睡了四个小时
    const asleep = cared && text[cared.start - 1] !== '带' ? cared : undefined
    last = { people: found, head, subject, patient, child, text, named, cared: asleep }
    return last
  }
}

/** Whoever may be called 他 or 她 behind it. */
const isThird = ({ circle }: Person) => circle !== 'writer'

/** 老公带女儿去医院: she is ill. */
const caring = /[带陪抱背哄喂教给帮]着?$/
/** 爸爸教你游泳, 爸爸带你去爬山: you swim and climb. */
const teaching = /[陪哄喂教]着?$/
/** In a child's calendar 外婆量了体温 says who held the thermometer, but not 给外婆量了体温, 外婆自己量了体温 nor 姐姐量了体温. */
export const isNurse = ({ circle, name, isPronoun, start, end }: Person, text: string, { isChilds }: People) =>
  isChilds && circle !== 'child' && !isPronoun && !/[哥姐弟妹]$/.test(name) && !/[给帮替]$/.test(text.slice(0, start)) && nursing.test(text.slice(end))
/** Whoever coughs measured himself: 爸爸咳嗽量了体温 */
const nursing = /^[^体热烧也感咳病疼痛冷晕吐舒]{0,8}[量测][了过的]?一?下?(?:[体额耳]温|(?:3[5-9]|4[01])[.度])/

/** What is told of somebody's body: whoever is named there is meant, even if it is we who act. */
const bodily = saysAny(
  '医生 大夫 护士 检查 体检 疫苗 医院 出生 怀孕 满月 个月 [岁称量测病药] 手术 减肥 住院 不舒服 长高 长大 烧 心率 心跳 感冒 咳嗽 ' +
    '体重 身高 体温 血糖 血压 [高低]压 3[6-9]度',
)

const feasts = '生日 生了?[孩娃二] 生了$ 结婚 婚礼 出嫁 娶 满月 百日 大寿 新居 搬家 考上 去世'
const feast = saysAny(feasts)
/** Whose feast it is gets our gifts. */
export const isFeast = (text: string) => feast.test(text)

/** What others celebrate, suffer or leave to us is told for what we do then. */
const occasion = saysAny(`${feasts} [病疼] 感冒 发烧 摔 住院 手术 睡 上[班学] 出[差门] 不在 聚 [帮替]我 (?<![后本原起出回])来`)
export const isOccasion = (text: string) => occasion.test(text)
