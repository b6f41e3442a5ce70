import { toMap, type JsonMap, type Reader } from '#app/base/json.ts'
import { atTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, now, type Day } from '#app/base/time.ts'
import { BabyPuruFromModel } from '#app/data/menstruation/baby/baby-puru-from-model.ts'
import { SleepContext } from '#app/data/menstruation/baby/sleep-context.ts'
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

  /** Of two times by hand, one alone is no running timer. */
  override getEntered() {
    return { ...this.data.toJson(), ...(this.isByHand && !this.isComplete() && { is_by_hand: true }) }
  }

  override setValue(value: unknown) {
    super.setValue(value)
    this.isByHand ||= toMap(value)?.is_by_hand === true
  }

  override clearInputData() {
    super.clearInputData()
    this.isByHand = false
  }

  isComplete() {
    return Boolean(this.data.startTimer && this.data.endTimer)
  }

  /** Times of one day, unless the night lies between them; one that isn't over yet began the day before. */
  setByHand(day: Day, start?: TimeOfDay, end?: TimeOfDay) {
    let startTimer = start && atTimeOfDay(day, start)
    let endTimer = end && atTimeOfDay(day, end)
    if (startTimer && endTimer && endTimer < startTimer) {
      const nextEnd = add(endTimer, { days: 1 })
      if (nextEnd <= now()) endTimer = nextEnd
      else startTimer = add(startTimer, { days: -1 })
    }
    Object.assign(this.data, { startTimer, endTimer })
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
