import { type Cast, followPeople } from './actors.ts'
import { isPeriod, isShort, openIn } from './happened.ts'
import type { People } from './people.ts'
import { anyOf } from './vocabulary.ts'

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

const units = anyOf('元 块 个 公[里斤分] 千[米克卡] 大卡 小时 分 秒 度 米(?![饭线粉]) 厘米 步 毫升 [斤克杯页次岁天月年号点]')
const digits = '[一二两三四五六七八九十百半]'
/** 12,500 is one number. */
const comma = ',(?!\\d{3}(?!\\d))|(?<!\\d),'
/** Whoever types in a hurry leaves blanks instead: 早饭8 公交2, but also 房租 2600 and 跑步 5 公里 */
const blank = `(?<=[\\p{L}\\d])[^\\S\\n]+(?=(?!${units}|${digits})\\p{Script=Han})|(?<=\\d)(?<![:：]\\d\\d)[^\\S\\n]+(?=\\d)`
export const clauseEnd = new RegExp(`[\\n，；;～~（）()]|${comma}|${blank}`, 'u')

/** What a reader knows by name isn't bare. */
export function clausesOf(text: string, people: People, isNamed: (text: string) => boolean): Clause[] {
  const actorsIn = followPeople(people)
  return (text.replaceAll(lineEnd, '。').match(sentence) ?? []).flatMap((words, index) => {
    const texts = words.split(clauseEnd).flatMap((clause) => clause.trim() || [])
    const casts = texts.map((text, at) => actorsIn(text, !at))
    const statements = texts.map((text, at) => {
      const isKnown = isNamed(text)
      return { text, people: casts[at]!.people, isNamed: isKnown, isBare: at > 0 && !isKnown && isShort(text) }
    })
    const open = openIn(statements, /^\D*\n/.test(words))
    return texts.map((text, at) => ({
      ...casts[at]!,
      text,
      sentence: index,
      lead: texts.slice(Math.max(0, at - 3), at).join('，'),
      isOpen: open[at]!,
      isLong: isPeriod(text),
    }))
  })
}
