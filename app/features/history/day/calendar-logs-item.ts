import { add, dayOf, now, type WallTime } from '#app/base/time.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import { getPromptsFormId } from '#app/data/forms/record-form.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { Entered } from '#app/services/records/day-view.ts'

/** What the history shows of one type on one day. */
export class CalendarLogsItem {
  readonly app
  readonly records
  readonly value

  constructor({ app, records, value }: Entered) {
    this.app = app
    this.records = records
    this.value = value
  }

  get isList() {
    return !isChoice(this.app)
  }

  get displayText() {
    return getPromptsFormId(this.app)!.getDisplayFormatValue(this.value)
  }

  /** When something of it was last changed, "21:05". */
  get lastTime() {
    const [last] = this.records.toSorted((one, other) => (one.updatedAt! < other.updatedAt! ? 1 : -1))
    return last!.getLastTimeFor(this.app.formName) ?? ''
  }

  /** Its place in the day: what has no time lies a day back. */
  get lastDateFormat(): WallTime {
    const { lastTime } = this
    return lastTime ? `${dayOf(this.records[0]!.date!)} ${lastTime}` : add(now(), { hours: -24 })
  }
}

/** One entry of a list: "08:05", perhaps a state, and "120毫升" or what its payload says of it. */
export function lineOf(record: DbMenstruation, { app }: Pick<CalendarLogsItem, 'app'>) {
  const form = getPromptsFormId(app)!
  const textOf = (role: 'title' | 'sub_title' | 'sub_stat') => form.getListDisplayFormatForKey(role, { data: record.data })
  const isTitled = form.formList.some(({ formCategory }) => formCategory === 'title')
  const context = record.getFormContext(app)
  const caption = textOf('sub_title') || (isTitled ? '暂无' : context.getDate().slice(11, 16))
  const lines = isTitled ? [] : context.getLines()
  const remark = context.getRemark()
  // Some payloads say it themselves.
  if (remark && !lines.some(({ text }) => text === remark)) lines.push({ text: remark, isMuted: true })
  return { caption, state: textOf('sub_stat'), text: textOf('title'), lines }
}
