/*
 * Pays a user for a task that he has answered with a record. `finishTask` closes the stored task
 * that the record names and hands its name to `reward`, which changes the user, writes a coin
 * record, and sends the new card before the reward window. `tellCard` reads the user itself, so it
 * has to come after the change.
 */
import { changeUser, userWithId } from '../../accounts/users.ts'
import { attributesOf } from '../../assistant/record-text.ts'
import type { Author, Server } from '../../server.ts'
import type { Version } from '../../sync/versions.ts'
import { fromEpoch } from '../../time.ts'
import { levelAt } from './levels.ts'
import { taskNamed } from './tasks.ts'

const coinsOfTask = 5

/** The record may answer one of its author's tasks, also of an earlier day: phones are offline at times. */
export function finishTask(author: Author, record: Version) {
  const { server, userId } = author
  const { todayTaskId: id } = attributesOf(record)
  if (!Number.isSafeInteger(id) || record.is_delete) return
  // Only an open task of this user matches. A second record with the same id gets no row back, and
  // so no second reward.
  const finished = server.database.sql.get`UPDATE growth_tasks SET finished_at = ${fromEpoch(server.world.now())}
    WHERE id = ${Number(id)} AND user_id = ${userId} AND finished_at IS NULL RETURNING name`
  if (finished) reward(author, String(finished.name))
}

function reward({ server, userId }: Author, task: string) {
  // A task that has left the list brings no experience, but still its coins.
  const experience = taskNamed(task)?.experience ?? 0
  const { experience_points, virtual_currency, free_level } = userWithId(server, userId)!
  const points = experience_points + experience
  const { level } = levelAt(points)
  changeUser(server, userId, {
    experience_points: points,
    free_points: points,
    free_level: level,
    virtual_currency: virtual_currency + coinsOfTask,
  })
  server.database.sql.run`INSERT INTO coin_records (user_id, title, amount, is_income, source, created_at)
    VALUES (${userId}, ${`完成任务：${task}`}, ${coinsOfTask}, 1, 'growth_task', ${fromEpoch(server.world.now())})`
  tellCard(server, userId)
  // `free_level` was read before the change, so it is the old level here. With 290 points and 15
  // more he has 305; level 6 begins at 300, so the text names Lv.6.
  const rise = level > free_level ? `，升到 Lv.${level}` : ''
  const desc = `经验 +${experience}，小星豆 +${coinsOfTask}${rise}`
  server.feed.tell(userId, 'RespShowRewardWindow', { title: `“${task}”完成了`, desc, type: 'operation' })
}

/** His own phones show at once what has changed of his level, his coins or his looks. */
export function tellCard(server: Server, userId: number) {
  const user = userWithId(server, userId)!
  const card = { membership_card: user.membership_card, user }
  server.feed.tell(userId, 'ResponseUserCard', card)
  return card
}
