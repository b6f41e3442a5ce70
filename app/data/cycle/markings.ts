import type { Day } from '#app/base/time.ts'
import { periodStart, type Cycle } from './cycle.ts'
import type { DayMarks } from './mark-days.ts'

/** Something that can be said of a day, and what it writes. */
export interface Marking {
  title: '取消开始月经' | '取消结束月经' | '月经开始' | '月经结束'
  marks: DayMarks[]
}

/** What the user may say of the day, once there is a first period. */
export function markingsOf(cycle: Cycle, day: Day): Marking[] {
  if (day > cycle.today || !cycle.starts.length) return []
  const start = periodStart(cycle, day)
  const [isStart, isEnd] = [cycle.starts.includes(day), cycle.ends.includes(day)]
  const markings: (Marking | false | undefined)[] = [
    isStart && { title: '取消开始月经', marks: [{ day, isStart: false }, ...withoutEnds(cycle, day)] },
    isEnd && { title: '取消结束月经', marks: [{ day, isEnd: false }] },
    !isStart && !start && { title: '月经开始', marks: [{ day, isStart: true }] },
    !isEnd && !!start && { title: '月经结束', marks: [...withoutEnds(cycle, start), { day, isEnd: true }] },
  ]
  return markings.filter((marking) => !!marking)
}

/** Takes back the end of the period that began on the day. */
function withoutEnds({ starts, ends }: Cycle, start: Day): DayMarks[] {
  const next = starts.findLast((day) => day > start)
  return ends.filter((end) => end >= start && (!next || end < next)).map((day) => ({ day, isEnd: false }))
}
