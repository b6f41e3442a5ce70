import { toInteger, type JsonMap } from '#app/base/json.ts'
import { lasting, now, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { observe } from '#app/store/row.ts'

/** A contraction. */
export class UterineModel {
  static readonly typeName = 'UterineModel'
  startTime: WallTime = now()
  /** None while it lasts. */
  endTime?: WallTime
  /** Whole seconds since the one before began; 0 for the first one. */
  interval = 0

  constructor() {
    return observe(this)
  }

  static fromJson({ startTime, endTime, interval }: JsonMap) {
    return Object.assign(new UterineModel(), {
      startTime: parseTime(startTime) ?? now(),
      endTime: parseTime(endTime),
      interval: toInteger(interval) ?? 0,
    })
  }

  toJson(): JsonMap {
    return { startTime: this.startTime, endTime: this.endTime ?? null, interval: this.interval }
  }

  /** Milliseconds, up to now while it lasts. */
  get duration() {
    return lasting(this.startTime, this.endTime)
  }
}
registerType(UterineModel)
