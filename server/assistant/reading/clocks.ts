import { readNumber } from './numbers.ts'

/** A time of the day. */
export interface Clock {
  minutes: number
  /** Whether it is morning or evening. */
  isSure: boolean
  start: number
  end: number
}

export const minutesOfDay = 24 * 60
const part = '(?:(凌晨|[早晨晚夜]|[上中下]午|傍晚)[^\\d，。：:\\s]{0,4}?)?'
const hour = '(\\d{1,2}|[一二三四五六七八九十两]{1,3})'
const minute = '(?:(半)|([一三])刻|(\\d{2}(?![\\d.度℃])|(?:零|[二三四五]?十)[一二三四五六七八九]?))'
/** 早上八点, 晚上7:30, 九点一刻, but not 六点八 */
const clock = new RegExp(`${part}${hour}(?:[:：](?=\\d)|点(?![一二三四五六七八九](?![十刻])))${minute}?分?`, 'g')
/** From which hour on it is called so. */
const begins: Record<string, number> = { 凌晨: 0, 早: 1, 晨: 1, 上午: 1, 中午: 11, 下午: 12, 傍晚: 16, 晚: 17, 夜: 17 }

export const clocksIn = (text: string): Clock[] =>
  [...text.matchAll(clock)].map((found) => {
    const [all, part = '', hour = '', half, quarter = '零', minute = '零'] = found
    const time = readNumber(hour)! * 60 + (half ? 30 : readNumber(quarter)! * 15 + readNumber(minute)!)
    const from = (begins[part] ?? 0) * 60
    const minutes = part ? (from + ((time - from + minutesOfDay) % (minutesOfDay / 2))) % minutesOfDay : time
    return { minutes, isSure: !!part || time >= 13 * 60, start: found.index, end: found.index + all.length }
  })

/** Less than half a day, unless it is sure which half is meant. */
export const minutesBetween = (from: Clock, to: Clock, isSure = from.isSure && to.isSure) =>
  (to.minutes - from.minutes + minutesOfDay) % (isSure ? minutesOfDay : minutesOfDay / 2)

/** 八点学到十一点: what was done from one to the other */
const until = /^([^\d，。]{0,6}?)(?:[到至]|[-–—~～])[^\d，。]{0,3}$/
/** 十一点睡，七点起, also with 醒了两次 in between */
const begun = /^([^\d，。\n]{0,3}(?:睡|出门|开始)[^\d，。\n]{0,6}?)(?:[，\s][^\d。\n]{0,10})?$/
const ended = /^[才就又]?(?:醒(?!了?[一两\d]次)|起|回来|回家|到家|结束|下课)/
/** 九点睡，两点醒来喝奶，又睡到六点: a night in pieces */
const again = /^[^。\n]{0,20}又睡到/
/** 八点到十一点学习，学了三个小时 says it by itself. */
const told = /^[^。\n点]{0,9}?[\d一二三四五六七八九十半两]个?半?(?:小时|钟头|分钟)/

/** 从八点学到十一点 says how long, and is read as 学了180分钟; all other times are left out. */
export function withDurations(text: string) {
  const clocks = clocksIn(text)
  let words = ''
  let read = 0
  clocks.forEach((from, index) => {
    if (from.start < read) return
    words += text.slice(read, from.start).replace(/从$/, '')
    read = from.end
    const to = clocks[index + 1]
    const [between, behind] = [text.slice(from.end, to?.start), text.slice(to?.end)]
    const [, doing] = until.exec(between) ?? (ended.test(behind) ? begun.exec(between) : undefined) ?? []
    const minutes = to && !again.test(behind) && minutesBetween(from, to)
    if (doing === undefined || !minutes) return
    words += `${doing}${doing && '了'}${told.test(behind) ? '，' : `${minutes}分钟`}`
    // 11:30-13:00 睡觉
    read = to.end + /^ */.exec(behind)![0].length
  })
  return words + text.slice(read)
}
