import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { getUserId } from '#app/base/login.ts'
import { now, toEpoch, type WallTime } from '#app/base/time.ts'
import { dbMessages } from '#app/data/messages/db-messages.ts'
import { liveQuery } from '#app/store/live-query.ts'

/** Timers stand still while a phone sleeps, so a message that is to come is looked for this often. */
const longestWait = 60_000

/** Shows how many messages the user hasn't read, now and whenever one comes, is read or falls due. */
export function followUnreadCount(show: (count: number) => void): Cancel {
  let cancelNext: Cancel | undefined

  function count(reminders: readonly (WallTime | undefined)[]) {
    cancelNext?.()
    const time = now()
    const coming = reminders.filter((reminder) => reminder !== undefined && reminder >= time) as WallTime[]
    show(reminders.length - coming.length)
    if (!coming.length) return
    const wait = toEpoch(coming.sort()[0]!) - clock.now() + 1
    cancelNext = clock.after(Math.min(wait, longestWait), () => count(reminders))
  }

  const unread = () => dbMessages.where({ reviceUserId: getUserId(), isRead: 0, isDelete: false }).values('reminder')
  const cancelLive = liveQuery([dbMessages], unread, count)
  return () => {
    cancelLive()
    cancelNext?.()
  }
}
