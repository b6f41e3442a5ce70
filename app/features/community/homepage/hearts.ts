import { shallowReactive } from 'vue'
import { toInteger } from '#app/base/json.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import type { DbUser } from '#app/data/user/db-user.ts'

/** What this phone has seen of each user's hearts, also while the server doesn't know of the last ones. */
const counted = shallowReactive(new Map<number, number>())

export const heartsOf = (user: DbUser) =>
  Math.max(toInteger(user.getAttr(DbAttributes.visitorCount)) ?? 0, counted.get(user.userId) ?? 0)

export const addHeart = (user: DbUser) => counted.set(user.userId, heartsOf(user) + 1)
