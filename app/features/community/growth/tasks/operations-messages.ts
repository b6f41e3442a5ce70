/*
 * Asks for the tasks of today and reads the answer, which brings the user's card along with them.
 * Loading the module registers both types.
 */
import { toModel, toModels, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { OperationItem } from '#app/data/community/operation-item.ts'
import { MembershipCard } from '#app/data/user/membership-card.ts'

/** Asks for the user's growth tasks of today. */
export class ReqMyOperationsList {
  static readonly typeName = 'ReqMyOperationsList'
}

export class RespMyOperationsList {
  static readonly typeName = 'RespMyOperationsList'
  operations: OperationItem[] = []
  membershipCard = new MembershipCard()

  /**
   * An answer without a card gets a new, empty one, so that OperationsController can take it over
   * without a check.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new RespMyOperationsList(), {
      operations: toModels(json.operations, OperationItem.fromJson),
      membershipCard: toModel(json.membership_card, MembershipCard.fromJson) ?? new MembershipCard(),
    })
  }
}

for (const type of [ReqMyOperationsList, RespMyOperationsList]) registerType(type)
