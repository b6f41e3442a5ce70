import { toMap, type JsonMap, type Reader } from '#app/base/json.ts'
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
