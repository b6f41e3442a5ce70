import { add, dayEnd, dayStart, isSameMonth, monthEnd, monthStart, today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { hasRecordForm } from '#app/data/apps/record-form.ts'
import { getPromptsFormId } from '#app/data/forms/record-form.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { valuesOfForm, type DayValues } from '#app/services/records/form-values.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { colorOfChoice } from './choice-colors.ts'

/** A month of one type of record, and the choices by which its days are coloured. */
export class CalendarRecordStatisticsController extends BaseController<DbApps> {
  month: Day = monthStart(today())
  activeTags: readonly string[] = []
  /** Of the month and its neighbours, which a finger may draw into view. */
  days: ReadonlyMap<Day, DayValues> = new Map()
  counting?: FollowedRows

  override onInit() {
    this.month = monthStart(this.selectedDay)
    this.activeTags = this.choices.map(({ name }) => name)
    this.loadAppsData()
  }

  get app() {
    return this.argv
  }

  get choices() {
    const options = getPromptsFormId(this.app)?.formOptions ?? []
    return options.map((option, index) => ({ ...option, color: colorOfChoice(index) }))
  }

  isActiveTags = (name: string) => this.activeTags.includes(name)

  toggleActiveTags(name: string) {
    const others = this.activeTags.filter((tag) => tag !== name)
    this.activeTags = this.isActiveTags(name) ? others : [...others, name]
  }

  /** That of the first active choice that was made on the day; without choices all days with entries are alike. */
  colorOf(day: Day) {
    if (!this.choices.length) return this.days.has(day) ? 'var(--primary)' : undefined
    const made = this.days.get(day)?.choices ?? {}
    return this.choices.find(({ name, value }) => value in made && this.isActiveTags(name))?.color
  }

  setFocuseDay(day: Day) {
    if (isSameMonth(day, this.month)) return
    this.month = monthStart(day)
    if (!isSameMonth(this.selectedDay, day)) this.selectedDay = this.month
    this.loadAppsData()
  }

  get monthDays() {
    return [...this.days.values()].filter(({ day }) => isSameMonth(day, this.month))
  }

  get count() {
    return this.monthDays.reduce((sum, { count }) => sum + count, 0)
  }

  /** On how many days each choice was made, and which share of all recorded days that is. */
  get shares() {
    const { monthDays } = this
    const made = this.choices.map((choice) => {
      const days = monthDays.filter(({ choices }) => choice.value in choices).length
      return { ...choice, days, share: days / monthDays.length }
    })
    return made.filter(({ days }) => days).sort((one, other) => other.days - one.days)
  }

  /** A type without a form of its own has the entries of those below it. */
  private get types() {
    return hasRecordForm(this.app) ? [this.app] : this.app.getSubApps().filter(hasRecordForm)
  }

  private loadAppsData() {
    this.drop(this.counting)
    const range = {
      calendarUuid: this.currentCalendar.uuid,
      start: dayStart(add(this.month, { months: -1 })),
      end: dayEnd(monthEnd(add(this.month, { months: 1 }))),
    }
    const read = () => Promise.all(this.types.map(({ formName }) => valuesOfForm({ ...range, formName })))
    const show = (types: DayValues[][]) => (this.days = joinDays(types.flat()))
    this.counting = this.own(new FollowedRows(() => liveQuery([dbMenstruations], read, show)))
  }
}

const joinDays = (values: readonly DayValues[]) =>
  new Map([...Map.groupBy(values, ({ day }) => day)].map(([day, values]) => [day, values.reduce(addUp)]))

const addUp = (one: DayValues, other: DayValues): DayValues => ({
  ...one,
  count: one.count + other.count,
  choices: { ...one.choices, ...other.choices },
})
