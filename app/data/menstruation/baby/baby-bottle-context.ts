/*
 * Keeps one bottle feeding as three plain texts, read from a payload and written back under the
 * same keys. The time of day is laid over the record's own day, so lists place the feeding by when
 * it was drunk.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { atTimeOfDay, toTimeOfDay } from '#app/base/time-of-day.ts'
import { registerType } from '#app/base/types.ts'
import { toUtr } from '#app/data/apps/units.ts'
import { DbMenstruationContextBase, type RecordLine } from '../context-base.ts'

/** A bottle: what was in it, how much, and when. */
export class BabyBottleContext extends DbMenstruationContextBase {
  static readonly typeName = 'BabyBottleContext'
  category = ''
  subWeight = ''
  time = ''

  static fromJson({ category, sub_weight, time }: JsonMap) {
    return Object.assign(new BabyBottleContext(), {
      category: toText(category) ?? '',
      subWeight: toText(sub_weight) ?? '',
      time: toText(time) ?? '',
    })
  }

  override toJson(): JsonMap {
    return { category: this.category, sub_weight: this.subWeight, time: this.time }
  }

  override getDate() {
    return atTimeOfDay(super.getDate(), toTimeOfDay(this.time)!)
  }

  override getLines(): RecordLine[] {
    // getUnit gives text, so `||` is needed to catch an empty one; with a subWeight of "120" and
    // no unit on the app, the line ends in 120 and the translated millilitre.
    return [{ text: `${this.category} ${this.subWeight} ${this.getUnit() || toUtr('milliliter')}` }]
  }
}
registerType(BabyBottleContext, ['baby_bottle_context'])
