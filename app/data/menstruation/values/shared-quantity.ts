import { toMap, toModelMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { SharedValueModel } from './shared-value-model.ts'

/** Values that belong together, by name, and the card that shows them. */
export class AppsContextSharedQuantity {
  static readonly typeName = 'AppsContextSharedQuantity'
  sharedValueMap: Record<string, SharedValueModel> = {}
  card?: JsonMap
  text = ''

  static fromJson(json: JsonMap) {
    return Object.assign(new AppsContextSharedQuantity(), {
      sharedValueMap: toModelMap(json.shared_value_map, SharedValueModel.fromJson),
      card: toMap(json.card),
      text: toText(json.text) ?? '',
    })
  }

  toJson(): JsonMap {
    return { shared_value_map: this.sharedValueMap, card: this.card ?? null, text: this.text }
  }
}
registerType(AppsContextSharedQuantity)
