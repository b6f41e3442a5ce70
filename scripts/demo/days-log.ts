/*
 * Makes up what the mother ticks on a day and the marks of her periods. tellDay draws values keyed
 * by form name and turns each key into a record, while tellPeriods writes the first and last days
 * straight from the calendar. Both rest on cycleDay, so the ticked values and the marks agree.
 */
import type { JsonMap } from '#app/base/json.ts'
import { dayOf, dayStart } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { at, dayAgo, yearLength } from './days.ts'
import { newId } from './ids.ts'
import { entered, type Teller } from './records.ts'

const cycle = 28
const period = 5

/** What was ticked that day, a record for each type. */
export function tellDay(teller: Teller, daysAgo: number): DbMenstruation[] {
  const { chance, family } = teller
  // A condition that fails spreads false, which adds no key and therefore no record. Each draw
  // advances the shared chance, so a further one here changes what later draws give for the same
  // seed.
  const values = {
    mood: chance.weigh([
      [35, '开心'],
      [35, '平静'],
      [15, '一般'],
      [10, '低落'],
      [5, '生气'],
    ]),
    ...(chance.is(0.5) && { exercise: [chance.pick(['散步', '跑步', '瑜伽', '跳绳'])] }),
    ...(chance.is(0.6) && { meals: ['早餐', '午餐', '晚餐', ...(chance.is(0.3) ? ['水果'] : [])] }),
    ...periodValues(teller, daysAgo),
  }
  const ticked = Object.entries(values).map(([formName, value]) => {
    const time = at(daysAgo, chance.between(8 * 60, 22 * 60))
    return entered({ place: family.mother.home, author: family.mother, time, formName }, { [formName]: value })
  })
  // A time still ahead was moved to yesterday by at. Such a record is dropped, or yesterday would
  // have it twice: at 15:00, a tick for 20:00 today disappears.
  return ticked.filter(({ date }) => dayOf(date!) === dayAgo(daysAgo))
}

function periodValues({ chance }: Teller, daysAgo: number): JsonMap {
  // Counts from 0: twelve days ago gives 0, eight days ago 4, the last day of the period, and
  // thirteen days ago 27, the end of the cycle before.
  const day = cycleDay(daysAgo)
  if (day >= period) return chance.is(0.06) ? { make_love: '有避孕措施' } : {}
  // One entry for each day of the period; a longer period needs a longer list.
  return {
    menstrual_flow: ['正常', '很多', '偏多', '正常', '偏少'][day],
    menstrual_pain: day < 2 ? chance.pick(['轻微', '明显']) : '不痛',
    menstrual_symptoms: chance.pick([['腰酸'], ['小腹坠胀', '疲惫'], ['想吃甜食'], ['一切都好']]),
  }
}

/** The last period began twelve days ago. */
const cycleDay = (daysAgo: number) => (((12 - daysAgo) % cycle) + cycle) % cycle

/** The first and last days of the year's periods. */
export function tellPeriods({ family: { mother } }: Teller): JsonMap[] {
  const days = Array.from({ length: yearLength }, (_, daysAgo) => daysAgo)
  // Marks 8, 12, 36 and 40 days ago and so on, which makes 13 starts and 13 ends in the year.
  const marked = days.filter((daysAgo) => [0, period - 1].includes(cycleDay(daysAgo)))
  return marked.map((daysAgo) => ({
    uuid: newId(),
    calendar_id: mother.home.id,
    calendar_uuid: mother.home.uuid,
    created_at: dayStart(dayAgo(daysAgo)),
    updated_at: dayStart(dayAgo(daysAgo)),
    event_date: `${dayAgo(daysAgo)} 00:00:00`,
    is_start: cycleDay(daysAgo) === 0,
    is_end: cycleDay(daysAgo) === period - 1,
    is_delete: false,
  }))
}
