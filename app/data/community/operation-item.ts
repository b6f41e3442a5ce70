import { toList, toText, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { integerOf } from '../record/sync-db-interface.ts'
import { required } from '../user/required.ts'

/** A growth task of today, which a record that carries its id finishes. */
export class OperationItem {
  id = 0
  name = ''
  description = ''
  /** The record gets them. */
  tags: string[] = []
  expValue = 0
  finishTime?: WallTime
  /** An icon text. */
  cardImage?: string

  static fromJson(json: JsonMap) {
    return Object.assign(new OperationItem(), {
      id: required(json, 'id', () => integerOf(json, 'id')),
      name: required(json, 'name', toText),
      description: toText(json.description) ?? '',
      tags: toList(json.tags, String),
      expValue: integerOf(json, 'exp_value') ?? 0,
      finishTime: parseTime(json.finish_time),
      cardImage: toText(json.card_image),
    })
  }

  /** Servers also write the first day of year 1 for "not yet". */
  get isFinish() {
    return (this.finishTime ?? '') > '0002'
  }
}
