import { toMap, toModelMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { SharedValueCard } from './shared-value-cards.ts'
import { SharedValueModel } from './shared-value-model.ts'

/** Values that belong together, by name, and the card that shows them. */
export class AppsContextSharedQuantity {
  static readonly typeName = 'AppsContextSharedQuantity'
  sharedValueMap: Record<string, SharedValueModel> = {}
  text = ''
  /** The card as it came, with what this app doesn't know of it. */
  cardJson?: JsonMap

  static fromJson(json: JsonMap) {
    return Object.assign(new AppsContextSharedQuantity(), {
      sharedValueMap: toModelMap(json.shared_value_map, SharedValueModel.fromJson),
      cardJson: toMap(json.card),
      text: toText(json.text) ?? '',
    })
  }

  /** None when it can't be read. */
  get card(): SharedValueCard | undefined {
    return toModelMap({ card: this.cardJson }, SharedValueCard.fromJson).card
  }

  set card(card) {
    this.cardJson = card?.toJson()
  }

  toJson(): JsonMap {
    return { shared_value_map: this.sharedValueMap, card: this.cardJson ?? null, text: this.text }
  }
}
registerType(AppsContextSharedQuantity)
