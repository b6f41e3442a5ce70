/*
 * Keeps a settled duration for each side and adds, whenever it is asked, what a running timer has
 * counted since startTimer. Nothing ticks here, so a model that is stored while running goes on
 * counting once it is read again. settlementTimer moves the running part into the settled
 * durations and ends the run.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toBoolean, toInteger, type JsonMap } from '#app/base/json.ts'
import { lasting, parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { observe } from '#app/store/row.ts'

/** Whether the times were typed in or measured. */
export const BabyPuruFormMode = { keyboard: 'keyboard', timer: 'timer' } as const
export type BabyPuruFormMode = EnumOf<typeof BabyPuruFormMode>

/** The side that is being timed. */
export const BabyPuruFormTimerMode = { left: 'left', right: 'right', none: 'none' } as const
export type BabyPuruFormTimerMode = EnumOf<typeof BabyPuruFormTimerMode>

/** How long a baby drank on each side, in milliseconds, and the timer that may still run. */
export class BabyPuruFromModel {
  static readonly typeName = 'BabyPuruFromModel'
  mode: BabyPuruFormMode = BabyPuruFormMode.timer
  timerMode: BabyPuruFormTimerMode = BabyPuruFormTimerMode.none
  /** Without what the timer has counted since its start. */
  leftDuration = 0
  rightDuration = 0
  isActive = false
  startTimer?: WallTime

  constructor() {
    // The fields have their defaults before this body runs, and `new` hands out whatever observe
    // returns.
    return observe(this)
  }

  static of(values: Partial<BabyPuruFromModel>) {
    return Object.assign(new BabyPuruFromModel(), values)
  }

  static fromJson(json: JsonMap) {
    return BabyPuruFromModel.of({
      mode: toEnum(json.mode, BabyPuruFormMode) ?? BabyPuruFormMode.timer,
      timerMode: toEnum(json.timer_mode, BabyPuruFormTimerMode) ?? BabyPuruFormTimerMode.none,
      leftDuration: toInteger(json.left_duration) ?? 0,
      rightDuration: toInteger(json.right_duration) ?? 0,
      isActive: toBoolean(json.is_active) ?? false,
      startTimer: parseTime(json.start_timer),
    })
  }

  toJson(): JsonMap {
    // Only settled time is written as a duration. The running part travels as the start and the
    // flag; adding it here as well would count it twice after reading.
    return {
      mode: this.mode,
      timer_mode: this.timerMode,
      left_duration: Math.trunc(this.leftDuration),
      right_duration: Math.trunc(this.rightDuration),
      is_active: this.isActive,
      start_timer: this.startTimer ?? null,
    }
  }

  getLeft() {
    return this.leftDuration + this.running(BabyPuruFormTimerMode.left)
  }

  getRight() {
    return this.rightDuration + this.running(BabyPuruFormTimerMode.right)
  }

  getTotal() {
    return this.getLeft() + this.getRight()
  }

  /** Stops the timer and keeps what it has counted. */
  settlementTimer() {
    // Both sides are read before anything is cleared, because running() gives 0 once the timer is
    // off. With 60,000 settled on the left and 30,000 running there, leftDuration becomes 90,000
    // and the right stays as it was.
    const [leftDuration, rightDuration] = [this.getLeft(), this.getRight()]
    if (this.isActive && this.startTimer)
      Object.assign(this, { leftDuration, rightDuration, timerMode: BabyPuruFormTimerMode.none })
    Object.assign(this, { startTimer: undefined, isActive: false })
  }

  private running(side: BabyPuruFormTimerMode) {
    // timerMode names one side at a time, so at most one side grows; typed-in times never do.
    const isTimed = this.isActive && this.mode === BabyPuruFormMode.timer && this.timerMode === side
    return isTimed && this.startTimer ? lasting(this.startTimer) : 0
  }
}
registerType(BabyPuruFromModel)
