/*
 * Reads the two messages that hearRewards listens for: a reward to be shown, and a change to the
 * user's card or to the user himself. Loading the module registers both types.
 */
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toModel, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { MembershipCard } from '#app/data/user/membership-card.ts'

/**
 * The values are compared with the type in the message, so they have to match what the server
 * writes.
 */
export const RewardKey = { quenletCoin: 'quenlet_coin', operation: 'operation' } as const
export type RewardKey = EnumOf<typeof RewardKey>

/** The user has earned something. */
export class RespShowRewardWindow {
  static readonly typeName = 'RespShowRewardWindow'
  title?: string
  desc?: string

  /** This version of the app has nothing to say about other rewards. */
  static fromJson({ title, desc, type }: JsonMap) {
    // A message without a type passes, while one with an unknown type throws before there is a
    // reward to show.
    if (toText(type) && !toEnum(type, RewardKey)) throw new TypeError(`Unknown reward: ${type}`)
    return Object.assign(new RespShowRewardWindow(), { title: toText(title), desc: toText(desc) })
  }
}

/** The user's level, coins or looks have changed. */
export class ResponseUserCard {
  static readonly typeName = 'ResponseUserCard'
  membershipCard?: MembershipCard
  user?: DbUser

  /**
   * Either part may be missing, and the property then has no value; whoever takes the message has
   * to check.
   */
  static fromJson({ membership_card, user }: JsonMap) {
    return Object.assign(new ResponseUserCard(), {
      membershipCard: toModel(membership_card, MembershipCard.fromJson),
      user: toModel(user, (json) => DbUser.fromJson(json)),
    })
  }
}

for (const type of [RespShowRewardWindow, ResponseUserCard]) registerType(type)
