/*
 * Reads and writes the unit and the nested shared quantity of an entry; either may be absent and
 * is then written as null, and registering the class lets it be found by its type name.
 */
import { toModel, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { AppsContextSharedQuantity } from './shared-quantity.ts'

/** What a bookkeeping entry keeps beside its amount and category. */
export class AccountingContextModel {
  static readonly typeName = 'AccountingContextModel'
  unit?: string
  dbContext?: AppsContextSharedQuantity

  static fromJson(json: JsonMap) {
    return Object.assign(new AccountingContextModel(), {
      unit: toText(json.unit),
      dbContext: toModel(json.db_context, AppsContextSharedQuantity.fromJson),
    })
  }

  toJson(): JsonMap {
    return { unit: this.unit ?? null, db_context: this.dbContext ?? null }
  }
}
registerType(AccountingContextModel)
