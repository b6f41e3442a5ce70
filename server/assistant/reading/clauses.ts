import { type Cast, followPeople } from './actors.ts'
import { isPeriod, isShort, openIn } from './happened.ts'
import type { People } from './people.ts'

/**
 * What one statement of a text says, before anybody reads its numbers. It is about whoever stands at its head. A plan
 * holds for its own clause and a bare number behind it, and what was decided on for the last number before it.
 */
export interface Clause extends Cast {
  text: string
  /** Counts the sentences. */
  sentence: number
  /** What the sentence has said before. */
  lead: string
  /** Planned, refused, or long ago: nothing of today. */
  isOpen: boolean
  /** A week or longer, whose days were written down before. */
  isLong: boolean
}

/** Short lines are a list, which goes on after what heads it: 想买的 */
const lineEnd = /(?<=[^\n]{15})\n|\n(?=\s*\n)/g
const sentence = /[^。！!？?…]+[？?]?/g

const unit = '元|块|个|公[里斤分]|千[米克卡]|大卡|小时|分钟?(?!享)|秒|度|米(?![饭线粉])|厘米|步|[斤克杯页次岁天月年号点]|毫升'
/**
 * A comma between digits belongs to the number. Whoever types in a hurry leaves blanks instead: 早饭8 公交2, but not behind what
 * a number belongs to: 房租 2600, 跑步 5 公里.
 */
export const clauseEnd = new RegExp(
  `[\\n，；;～~（）()]|,(?!\\d{3}(?!\\d))|(?<!\\d),|` +
    `(?<=[\\p{L}\\d])[^\\S\\n]+(?=(?!${unit}|[一二两三四五六七八九十百半])\\p{Script=Han})|(?<=\\d)(?<![:：]\\d\\d)[^\\S\\n]+(?=\\d)`,
  'u',
)

/** What a reader knows by name isn't bare. */
export function clausesOf(text: string, people: People, isNamed: (text: string) => boolean): Clause[] {
  const actorsIn = followPeople(people)
  return (text.replaceAll(lineEnd, '。').match(sentence) ?? []).flatMap((words, index) => {
    const texts = words.split(clauseEnd).flatMap((clause) => clause.trim() || [])
    const told = texts.map((text, at) => ({ text, ...actorsIn(text, !at), isNamed: isNamed(text), isBare: at > 0 && isShort(text) && !isNamed(text) }))
    const open = openIn(told, /^\D*\n/.test(words))
    let isLong = false
    return told.map(({ isBare, isNamed, ...clause }, at) => {
      isLong = isPeriod(clause.text) || (isLong && (isBare || /^[一总]共/.test(clause.text)))
      return { ...clause, sentence: index, lead: texts.slice(Math.max(0, at - 3), at).join('，'), isOpen: open[at]!, isLong }
    })
  })
}
