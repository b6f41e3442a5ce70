import { toList, type JsonMap } from '#app/base/json.ts'
import { clamp } from '#app/base/numbers.ts'
import { add, millisecondsBetween, now, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { observe } from '#app/store/row.ts'

const fiveMinutes = 300_000
const hour = 3_600_000

/** An hour in which a mother taps whenever her child moves. */
export class FetalMovementModel {
  static readonly typeName = 'FetalMovementModel'
  startTime: WallTime = now()
  taps: WallTime[] = []

  constructor() {
    return observe(this)
  }

  static fromJson({ start_time, click_time_list }: JsonMap) {
    return Object.assign(new FetalMovementModel(), {
      startTime: parseTime(start_time) ?? now(),
      taps: toList(click_time_list, parseTime).filter((time) => time !== undefined),
    })
  }

  toJson(): JsonMap {
    return {
      start_time: this.startTime,
      click_time_list: this.taps,
      effective_fetal_movement_time_list: this.movements,
    }
  }

  /** Taps within five minutes belong to one movement: these are the first ones. The phone's clock may have been put back. */
  get movements(): WallTime[] {
    const movements: WallTime[] = []
    for (const tap of this.taps) {
      const last = movements.at(-1)
      if (!last || Math.abs(millisecondsBetween(last, tap)) >= fiveMinutes) movements.push(tap)
    }
    return movements
  }

  get endTime() {
    return this.taps.at(-1) ?? add(this.startTime, { hours: 1 })
  }

  /** 0 to 1 */
  get progress() {
    return 1 - this.remaining / hour
  }

  /** Milliseconds; none when the hour is over. */
  get remaining() {
    return clamp(hour - millisecondsBetween(this.startTime, now()), 0, hour)
  }

  /** A minute after its hour. Until then it stays on the phone on which it is counted. */
  get sharedFrom() {
    return add(this.startTime, { minutes: 61 })
  }
}
registerType(FetalMovementModel)
