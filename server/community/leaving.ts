import type { Database } from '../database/database.ts'
import type { Author } from '../server.ts'
import { deletePost } from './posts.ts'
import { deleteComment } from './write-comments.ts'

/**
 * Whoever closes his account takes along what he has written and done; what others said to it goes, too. Some of it goes
 * each time; false when nothing is left.
 */
export function leaveCommunity(author: Author) {
  const { server, userId } = author
  const { sql } = server.database
  const post = sql.get`SELECT id FROM posts WHERE user_id = ${userId}`
  if (post) {
    deletePost(author, Number(post.id))
    return true
  }
  const comment = sql.get`SELECT id FROM comments WHERE user_id = ${userId}`
  if (comment) {
    deleteComment(author, Number(comment.id))
    return true
  }
  return deletions.some((run) => run(sql, userId).changes)
}

/** What else is his; the next one runs when the one before finds nothing more. */
const deletions: ((sql: Database['sql'], userId: number) => { changes: number | bigint })[] = [
  (sql, userId) => sql.run`DELETE FROM post_reactions WHERE user_id = ${userId}
    AND post_id IN (SELECT post_id FROM post_reactions WHERE user_id = ${userId} LIMIT 100)`,
  (sql, userId) => sql.run`DELETE FROM comment_reactions WHERE user_id = ${userId}
    AND comment_id IN (SELECT comment_id FROM comment_reactions WHERE user_id = ${userId} LIMIT 100)`,
  (sql, userId) => sql.run`DELETE FROM rows WHERE id IN
    (SELECT id FROM rows WHERE kind = 'DbMessages' AND content ->> 'user_id' = ${userId} LIMIT 100)`,
  (sql, userId) => sql.run`DELETE FROM visits WHERE owner_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM visits WHERE visitor_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM handfuls WHERE user_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM told WHERE sender_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM told WHERE receiver_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM growth_tasks WHERE user_id = ${userId}`,
  (sql, userId) => sql.run`DELETE FROM coin_records WHERE user_id = ${userId}`,
]
