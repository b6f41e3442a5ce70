/*
 * Serves four kinds of activity with one class, since they differ only in the form they are stored
 * under. Everything about time is passed on to the inner SleepContext; the remark is added from
 * the record.
 */
import { toModel, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruationContextBase, type RecordLine } from '../context-base.ts'
import { SleepContext } from './sleep-context.ts'

const forms = ['baby_sleep', 'baby_swim', 'baby_play', 'baby_bath']

/** A baby's sleep, bath, swim or play. */
export class BabySleepContext extends DbMenstruationContextBase {
  static readonly typeName = 'BabySleepContext'
  sleep = new SleepContext()

  static fromJson(json: JsonMap) {
    const sleep = toModel(json.sleep, SleepContext.fromJson) ?? new SleepContext()
    return Object.assign(new BabySleepContext(), { sleep })
  }

  override toJson(): JsonMap {
    return { sleep: this.sleep }
  }

  override getDate() {
    // The start is read directly: the inner sleep's own getDate would fall back on its own `data`,
    // not on this record's.
    return this.sleep.startTimer ?? super.getDate()
  }

  override getCalculateTotalAmount() {
    return this.sleep.getCalculateTotalAmount()
  }

  override getActiveDuration() {
    return this.sleep.getActiveDuration()
  }

  override isTimerActive() {
    return this.sleep.isTimerActive()
  }

  override getLines(): RecordLine[] {
    return [...this.sleep.getLines(), ...this.getRemarkLines()]
  }
}
// Each form gives one payload key, such as baby_swim_context for baby_swim.
registerType(
  BabySleepContext,
  forms.map((form) => `${form}_context`),
)
