import { shallowReactive } from 'vue'
import { clamp } from '#app/base/numbers.ts'
import { add, dayOf, mondayOf, monthStart, today, type Day, type WallTime } from '#app/base/time.ts'
import { monthGrid } from './month-grid.ts'

/** The picked day and what the calendar shows. Everything in it is reactive. */
export class AdvancedCalendarController {
  /** First day of the month in view. */
  month: Day
  /** Monday of the week in view, always a row of that month. */
  week: Day
  /** True while the calendar moves to its place by itself. */
  isSettling = false
  private day: Day
  private openness = 0

  constructor(time: WallTime | Day = today()) {
    this.day = dayOf(time)
    this.month = monthStart(time)
    this.week = mondayOf(time)
    return shallowReactive(this)
  }

  /** The picked day. */
  get value(): Day {
    return this.day
  }

  set value(time: WallTime | Day) {
    this.pick(time)
  }

  pick(time: WallTime | Day) {
    this.day = dayOf(time)
    this.week = mondayOf(time)
    if (!this.isOpen || !this.isInGrid(this.day)) this.month = monthStart(time)
  }

  /** Whoever has today before him has it also after midnight, and whenever he comes back to the page. */
  turnDay(from: Day, to: Day) {
    if (this.day === from) this.pick(to)
  }

  /** 0 is one week, 1 the whole month; what is set shows at once. */
  get expansion() {
    return this.openness
  }

  set expansion(expansion: number) {
    this.expand(expansion)
  }

  expand(expansion: number) {
    this.isSettling = false
    this.openness = clamp(expansion, 0, 1)
  }

  /** Opens or closes the rest of the way. */
  settle() {
    this.isSettling = true
    this.openness = this.openness > 0.5 ? 1 : 0
  }

  /** From the week to the month, or back. */
  toggle() {
    this.isSettling = true
    this.openness = this.isOpen ? 0 : 1
  }

  get isOpen() {
    return this.openness === 1
  }

  turnMonth(by: number) {
    this.month = add(this.month, { months: by })
    this.week = mondayOf(this.isInGrid(this.day) ? this.day : this.month)
  }

  turnWeek(by: number) {
    this.week = add(this.week, { days: 7 * by })
    this.month = monthStart(this.week)
  }

  /** Which line of the month the week in view is. */
  get row() {
    return monthGrid(this.month).findIndex(([monday]) => monday === this.week)
  }

  private isInGrid(day: Day) {
    return monthGrid(this.month).flat().includes(day)
  }
}
