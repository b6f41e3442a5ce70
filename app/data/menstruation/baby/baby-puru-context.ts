/*
 * Puts a feeding's time of day and its two-sided timer behind the questions that lists and
 * statistics ask. The counting itself is done in BabyPuruFromModel; this class picks the side,
 * converts units and formats. Without a model the card keeps its three labels with empty texts.
 */
import { toMMSS } from '#app/base/durations.ts'
import { toModel, type JsonMap } from '#app/base/json.ts'
import { atTimeOfDay, getTimeOfDay, toHHMM, toTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { now } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruationContextBase, type RecordLine } from '../context-base.ts'
import { BabyPuruFormTimerMode, BabyPuruFromModel } from './baby-puru-from-model.ts'

/** A breast feeding. */
export class BabyPuruContext extends DbMenstruationContextBase {
  static readonly typeName = 'BabyPuruContext'
  puru?: BabyPuruFromModel
  time: TimeOfDay = getTimeOfDay(now())

  static fromJson({ puru, time }: JsonMap) {
    const context = new BabyPuruContext()
    context.puru = toModel(puru, BabyPuruFromModel.fromJson)
    context.time = toTimeOfDay(time, context.time)!
    return context
  }

  override toJson(): JsonMap {
    return { puru: this.puru ?? null, time: toHHMM(this.time) }
  }

  override getCalculateTotalAmount() {
    // The model counts in milliseconds, the statistics in seconds: 90,500 becomes 90. Without a
    // model the result is undefined, not 0.
    return this.puru && Math.trunc(this.puru.getTotal() / 1000)
  }

  /**
   * While a timer runs, this is the whole time of the timed side, including what was settled
   * before the present start.
   */
  override getActiveDuration() {
    if (!this.puru?.isActive) return 0
    return this.puru.timerMode === BabyPuruFormTimerMode.left ? this.puru.getLeft() : this.puru.getRight()
  }

  override isTimerActive() {
    return this.puru?.isActive ?? false
  }

  override getDate() {
    return atTimeOfDay(super.getDate(), this.time)
  }

  override getLines(): RecordLine[] {
    const { puru } = this
    return [
      { label: '总共:', text: puru ? toMMSS(puru.getTotal()) : '' },
      { label: '左边:', text: puru ? toMMSS(puru.getLeft()) : '' },
      { label: '右边:', text: puru ? toMMSS(puru.getRight()) : '' },
    ]
  }
}
registerType(BabyPuruContext, ['baby_breast_feeding_context'])
