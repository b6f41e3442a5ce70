import { type Names, Vocabulary, wordsOf } from '../vocabulary.ts'
import { isFiller } from './value-words.ts'

/** Who is known by name where the words were written. */
export interface Family {
  children: string[]
  /** Whose calendar it is, if it is a child's. */
  child?: string
}

const me: Names = { 我: '我们 咱 咱们 自己 大姨妈' }
const children: Names = { 宝宝: '宝贝 娃 娃娃 孩子', 儿子: '', 女儿: '闺女', 大宝: '老大', 二宝: '老二', 小宝: '' }
const relatives: Names = { 爸爸: '老爸 我爸', 妈妈: '老妈 我妈', 爷爷: '', 奶奶: '', 外公: '姥爷', 外婆: '姥姥', 公公: '', 婆婆: '' }
const others: Names = { 老公: '丈夫', 老婆: '媳妇', 哥哥: '', 姐姐: '', 弟弟: '', 妹妹: '', 闺蜜: '', 朋友: '', 同事: '' }
const animals: Names = { 猫咪: '猫 小猫', 狗狗: '狗 小狗', 兔子: '兔兔', 仓鼠: '' }

/** Who is measured is spoken of for a while. */
const measuring = /体检|检查|疫苗|医院|出生|满月|个月|[岁称量]|发烧|体重|身高|体温|血压|考/
/** 我家宝宝 */
const ourOwn = /^(?:我们?|咱们?)家?/

/** Tells whose a value is, by the name that it then bears; the one whose calendar it is needs none. */
export class People {
  private readonly names: Vocabulary<string>

  constructor({ child, children: called }: Family) {
    const isChilds = child !== undefined
    const own = { ...me, ...(isChilds && { ...children, [child]: '' }) }
    const named = Object.fromEntries(called.filter((name) => name !== child).map((name) => [name, '']))
    const strangers = { ...relatives, ...others, ...animals, ...(!isChilds && children), ...named }
    this.names = new Vocabulary([...wordsOf(own).map(([word]) => [word, ''] as const), ...wordsOf(strangers)])
  }

  /** Who was named last. */
  lastIn(text: string) {
    return this.names.findIn(text).at(-1)?.meaning
  }

  /** 带宝宝体检，体重8.5公斤 */
  patientIn(clause: string) {
    return measuring.test(clause) ? this.lastIn(clause) : undefined
  }

  /** 老公跑步5公里, but 和老公跑步5公里 is one's own run; undefined where nobody new is named. */
  subjectOf(told: string) {
    const { meaning, start = 0, end = 0 } = this.names.findIn(told).at(-1) ?? {}
    const isAlone = isFiller(told.slice(0, start).replace(ourOwn, '') + told.slice(end))
    return isAlone ? meaning : ''
  }
}
