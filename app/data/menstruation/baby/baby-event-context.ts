/*
 * Leaves the timing to an inner SleepContext and adds a tag to it. Start, timer state and duration
 * come from that sleep, while the remark comes from the record that holds this payload.
 */
import { toModel, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbMenstruationAttributes } from '../attributes.ts'
import { DbMenstruationContextBase, type RecordLine } from '../context-base.ts'
import { SleepContext } from './sleep-context.ts'

/** Something else in a baby's day, under a name of the user's own. */
export class BabyEventContext extends DbMenstruationContextBase {
  static readonly typeName = 'BabyEventContext'
  sleep = new SleepContext()
  otherTag = ''

  static fromJson({ sleep, other_tag }: JsonMap) {
    return Object.assign(new BabyEventContext(), {
      sleep: toModel(sleep, SleepContext.fromJson) ?? new SleepContext(),
      otherTag: toText(other_tag) ?? '',
    })
  }

  override toJson(): JsonMap {
    return { sleep: this.sleep, other_tag: this.otherTag }
  }

  override getSearchWord(): string[] {
    // The fixed word finds these events whatever they are called; the tag finds those of one name.
    return [DbMenstruationAttributes.otherEvent, this.otherTag]
  }

  override getDate() {
    return this.sleep.startTimer ?? super.getDate()
  }

  override isTimerActive() {
    return this.sleep.isTimerActive()
  }

  override getActiveDuration() {
    return this.sleep.getActiveDuration()
  }

  override getLines(): RecordLine[] {
    // Copying only the text drops isMuted, so here the remark is shown as strongly as the timer's
    // lines.
    return [...this.sleep.getLines(), ...this.getRemarkLines().map(({ text }) => ({ text }))]
  }
}
registerType(BabyEventContext, ['baby_event_context'])
