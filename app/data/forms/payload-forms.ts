import { toMap, toModel, type JsonMap, type Reader } from '#app/base/json.ts'
import { atTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import type { Day } from '#app/base/time.ts'
import { BabyPuruFromModel } from '#app/data/menstruation/baby/baby-puru-from-model.ts'
import { SleepContext } from '#app/data/menstruation/baby/sleep-context.ts'
import { placeTimes } from './place-times.ts'
import { PromptsForm } from './prompts-form.ts'

/** A field that holds more than a text or a choice. */
const payloadForm = <T extends { toJson(): JsonMap }>(read: Reader<T>) =>
  class extends PromptsForm {
    data = read({})

    override getValue(): unknown {
      return this.data.toJson()
    }

    override getEntered() {
      return this.getValue()
    }

    override setValue(value: unknown) {
      const json = toMap(value)
      if (json) this.data = read(json)
    }

    override clearInputData() {
      super.clearInputData()
      this.data = read({})
    }
  }

/** A start and an end, measured or entered by hand. */
export class SleepForm extends payloadForm(SleepContext.fromJson) {
  isByHand = false
  /** What stood there before anything was entered by hand. */
  private before?: SleepContext

  /** Of two times by hand, one alone is no running timer. */
  override getEntered() {
    return { ...this.data.toJson(), ...(this.before && { is_by_hand: true, before: this.before.toJson() }) }
  }

  override setValue(value: unknown) {
    super.setValue(value)
    const { is_by_hand, before } = toMap(value) ?? {}
    this.isByHand ||= is_by_hand === true
    this.before = toModel(before, SleepContext.fromJson)
  }

  override clearInputData() {
    super.clearInputData()
    this.isByHand = false
    this.before = undefined
  }

  isComplete() {
    return Boolean(this.data.startTimer && this.data.endTimer)
  }

  /** One alone waits for the other, which tells their days. */
  setByHand(day: Day, start?: TimeOfDay, end?: TimeOfDay) {
    const before = (this.before ??= this.data)
    const times = start && end && placeTimes(start, end, { day, before })
    const alone = { startTimer: start && atTimeOfDay(day, start), endTimer: end && atTimeOfDay(day, end) }
    this.data = Object.assign(new SleepContext(), times ?? alone)
  }

  protected override findFault() {
    const { startTimer, endTimer } = this.data
    if (this.isByHand && !startTimer !== !endTimer) return `${startTimer ? '结束' : '开始'}时间不能为空!`
    return super.findFault()
  }

  protected override isEmpty() {
    return !this.data.startTimer
  }
}

/** How long a baby drank on each side. */
export class BabyPuruFrom extends payloadForm(BabyPuruFromModel.fromJson) {
  protected override isEmpty() {
    return !this.data.isActive && this.data.getTotal() === 0
  }
}
