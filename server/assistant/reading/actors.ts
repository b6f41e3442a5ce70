import { headOf, type People, type Person } from './people.ts'

/** 他 and 她 are whoever was named before, and 自己 is whoever acts. Somebody acts until others do. */
export function followPeople(people: People) {
  let named: Person | undefined
  let actor: Person | undefined
  return (text: string, isNew: boolean) => {
    if (isNew) actor = undefined
    const acting = people.findIn(text).filter(({ start }) => !/[比过]/.test(text[start - 1] ?? ''))
    const found = acting.map((person) => {
      const meant = person.circle === 'writer' ? actor : named
      if (person.isPronoun && meant) return { ...meant, start: person.start, end: person.end }
      if (person.circle !== 'writer') named = person
      return person
    })
    const head = headOf(text, found)
    if (head && head.circle !== 'writer') named = head
    const isUs = found.some(({ circle }) => circle === 'writer')
    const subject =
      isUs || head?.circle === 'helper'
        ? undefined
        : (head ?? (found.some(({ name }) => name === actor?.name) ? undefined : actor))
    actor = isForUs(text) ? undefined : subject
    return { people: found, head, subject }
  }
}

const feasts = '生日|生(?=了?[孩娃二])|婚(?![夫妻姻前])|嫁|娶|满月|百日|寿|新居|宴|搬家|去世|走了'
const feast = new RegExp(feasts)
/** Whose feast it is gets our gifts. */
export const isFeast = (text: string) => feast.test(text)

/** What others celebrate, suffer or leave to us is told for what we do then. */
const occasion = new RegExp(
  `${feasts}|[病疼]|感冒|发烧|摔|住院|手术|睡(?!不)|上[班学]|出[差门]|不在|呼噜|[吵闹哭聚]|[帮替]我|` +
    '(?<![后本原起出回])来(?!了?[\\d一二三四五六七八九十])',
)
export const isOccasion = (text: string) => occasion.test(text)

/** So is what they do for us: 领导请喝咖啡，喝了三杯 */
export const isForUs = (text: string) => isOccasion(text) || /[请叫喊约煮炖买寄给塞送还]|做.{0,4}[饭菜肉汤]/.test(text)
