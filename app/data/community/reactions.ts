import type { PostCollection } from './post-collection.ts'

/** What a user can think of a post or a comment, and the count in which it shows. */
const counts = { like: 'like', love: 'love', favorite: 'favorite', repost: 'report' } as const

export type Reaction = keyof typeof counts

interface Target extends Partial<Record<(typeof counts)[Reaction], number>> {
  userOperate: PostCollection
}

/** Turns a reaction of the user on or off, and answers what holds from now on. */
export function react(target: Target, reaction: Reaction) {
  const { userOperate } = target
  const isOn = !userOperate[reaction]
  userOperate[reaction] = isOn
  userOperate.unconfirmed.set(reaction, isOn)
  target[counts[reaction]]! += isOn ? 1 : -1
  return isOn
}

/** The server knows the reaction: what it says from now on holds, such as that another phone has taken it back. */
export function settleReaction(target: Target, reaction: Reaction, isOn: boolean) {
  if (target.userOperate[reaction] !== isOn) react(target, reaction)
  target.userOperate.unconfirmed.delete(reaction)
}

/** Takes over what the server says of the user's reactions. Until it knows what he did last, that is added to its counts. */
export function takeReactions(target: Target, theirs: PostCollection) {
  const { unconfirmed } = target.userOperate
  for (const [reaction, isOn] of unconfirmed) {
    if (theirs[reaction] === isOn) unconfirmed.delete(reaction)
    else target[counts[reaction]]! += isOn ? 1 : -1
    theirs[reaction] = isOn
  }
  Object.assign(target.userOperate, theirs, { unconfirmed })
}
