import type { Author } from '../server.ts'
import { deletePost } from './posts.ts'
import { deleteComment } from './write-comments.ts'

/** Whoever closes his account takes along what he has written and done; what others said to it goes, too. */
export function leaveCommunity(author: Author) {
  const { server, userId } = author
  const { sql } = server.database
  for (const { id } of sql.all`SELECT id FROM posts WHERE user_id = ${userId}`) deletePost(author, Number(id))
  for (const { id } of sql.all`SELECT id FROM comments WHERE user_id = ${userId}`) deleteComment(author, Number(id))
  sql.run`DELETE FROM post_reactions WHERE user_id = ${userId}`
  sql.run`DELETE FROM comment_reactions WHERE user_id = ${userId}`
  sql.run`DELETE FROM visits WHERE owner_id = ${userId}`
  sql.run`DELETE FROM visits WHERE visitor_id = ${userId}`
  sql.run`DELETE FROM handfuls WHERE user_id = ${userId}`
  sql.run`DELETE FROM told WHERE sender_id = ${userId}`
  sql.run`DELETE FROM told WHERE receiver_id = ${userId}`
  sql.run`DELETE FROM rows WHERE kind = 'DbMessages' AND content ->> 'user_id' = ${userId}`
  sql.run`DELETE FROM growth_tasks WHERE user_id = ${userId}`
  sql.run`DELETE FROM coin_records WHERE user_id = ${userId}`
}
