import { toList, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbMessages } from '#app/data/messages/db-messages.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'

/** Where a tap on a message of that type leads. */
const placeOf: Record<string, 'post' | 'visitors' | 'users'> = {
  comment: 'post',
  post_love: 'post',
  favorite: 'post',
  like: 'post',
  visitor: 'visitors',
  home_like: 'users',
}

/** What somebody did that concerns the user. */
export interface Interaction {
  message: DbMessages
  /** Nowhere for what this version of the app doesn't know. */
  place?: 'post' | 'visitors' | 'users'
  postId?: number
  /** All who did it, the sender among them. */
  userIds: number[]
  /** What was written. */
  reply: string
  /** To what it was done. */
  reference: string
}

/** A message that can't be understood is left out. */
export function readInteractions(messages: readonly DbMessages[]) {
  return messages.flatMap((message) => {
    try {
      return [readInteraction(message)]
    } catch (error) {
      debugLog('A message can not be shown', { error, tag: 'messages' })
      return []
    }
  })
}

export function readInteraction(message: DbMessages): Interaction {
  const { attrMap, msgType, userId } = message
  const place = Object.hasOwn(placeOf, msgType) ? placeOf[msgType] : undefined
  const others = toList(attrMap.users, (id) => integerOf({ id }, 'id') ?? 0)
  return {
    message,
    place,
    postId: place === 'post' ? integerOf(attrMap, 'post_id') : undefined,
    userIds: [...new Set([userId, ...others])].filter((id) => id > 0),
    reply: wordsIn(attrMap, 'reply_content'),
    reference: wordsIn(attrMap, 'references_content') || wordsIn(attrMap, 'post_content'),
  }
}

const wordsIn = (attributes: JsonMap, key: string) => toText(toMap(attributes[key])?.say) ?? ''
