/*
 * Describes a span by its start and end, and derives the duration, the timer state and the card's
 * lines from these two alone. A start without an end means that the timer runs, so setting
 * endTimer is what stops it. Other baby contexts embed this class and pass their questions on to
 * it.
 */
import { toChineseHHMM, toMMSS } from '#app/base/durations.ts'
import type { JsonMap } from '#app/base/json.ts'
import { getTimeOfDay, toHHMM } from '#app/base/time-of-day.ts'
import { endingNow, lasting, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruationContextBase, type RecordLine } from '../context-base.ts'

/** A sleep, or anything else that lasts; it runs from its start until it has an end. */
export class SleepContext extends DbMenstruationContextBase {
  static readonly typeName = 'SleepContext'
  startTimer?: WallTime
  endTimer?: WallTime

  static fromJson({ start_timer, end_timer }: JsonMap) {
    return Object.assign(new SleepContext(), {
      startTimer: parseTime(start_timer),
      endTimer: parseTime(end_timer),
    })
  }

  override toJson(): JsonMap {
    // The fraction of a second is cut off: "2024-03-05 08:00:00.000000" goes out as "2024-03-05
    // 08:00:00".
    return {
      start_timer: this.startTimer?.slice(0, 19) ?? null,
      end_timer: this.endTimer?.slice(0, 19) ?? null,
    }
  }

  get totalTimer(): number {
    return this.startTimer ? lasting(this.startTimer, this.endTimer) : 0
  }

  stopTimer() {
    // Without a start nothing is changed, so an end is never set here on its own.
    if (this.startTimer) this.endTimer = endingNow(this.startTimer)
  }

  override getDate() {
    return this.startTimer ?? super.getDate()
  }

  override getCalculateTotalAmount() {
    return Math.trunc(this.totalTimer / 1000)
  }

  override getActiveDuration() {
    return this.totalTimer
  }

  override isTimerActive() {
    return this.startTimer !== undefined && this.endTimer === undefined
  }

  override getLines(): RecordLine[] {
    const { startTimer, endTimer, totalTimer } = this
    if (!startTimer && !endTimer) return []
    // A finished span shows only its total. With a start alone, the card shows that start and the
    // count so far; with an end alone, an empty start and a count of 0.
    if (startTimer && endTimer) return [{ label: '共计：', text: toChineseHHMM(totalTimer) }]
    const start = startTimer ? toHHMM(getTimeOfDay(startTimer)) : ''
    return [
      { label: '时间:', text: start },
      { label: '计时:', text: toMMSS(totalTimer) },
    ]
  }
}
registerType(SleepContext, ['sleep_context'])
