/*
 * Writes and deletes comments. `saveComment` checks the post, finds the thread and the addressee
 * of a reply, lets `addComment` store it, and reads it back in the form that phones get. Threads
 * are one level deep: a reply to a reply is put under the same top comment. `deleteComment` first
 * detaches the replies, then removes the comment, and leaves the replies to the `eraseComments`
 * chore.
 */
import { publicUsers } from '../accounts/users.ts'
import { noteFiles } from '../files/file-names.ts'
import { giveUpFilesIn } from '../files/unused-files.ts'
import { dropQuotesOf } from '../messages/leave-message.ts'
import { tellOfComment } from '../messages/tell.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { fromEpoch } from '../time.ts'
import { writeBody } from './body.ts'
import { commentsWithIds, namedIn } from './comments.ts'
import { lately } from './posts.ts'

export interface NewComment {
  post_id: number
  content: unknown
  /** The comment that is replied to, or one of its replies. */
  parent_id?: number | null
  reply_user_id?: number | null
}

export function saveComment(author: Author, { post_id, content, parent_id, reply_user_id }: NewComment) {
  const { server, userId } = author
  const { sql } = server.database
  const body = writeBody(content)
  server.tries.countTexts(userId, body.length)
  refuseUnless(sql.get`SELECT 1 FROM posts WHERE id = ${post_id}`, '这条动态已被删除')
  const parent = parent_id ? findParent(server, post_id, parent_id) : null
  // 0 stands for nobody: a comment directly on the post has no addressee.
  const addressee = parent ? findAddressee(server, parent, Number(reply_user_id)) : 0
  const id = addComment(author, { postId: post_id, parentId: parent?.id ?? null, addressee, body })
  const [comment] = commentsWithIds(author, [id])
  return { has_more: false, users: publicUsers(server, namedIn(comment!)), data: { Comment: comment } }
}

interface Parent {
  id: number
  user_id: number
}

function findParent({ database: { sql } }: Server, postId: number, id: number) {
  // If comment 12 is a reply to 7, answering 12 gives 7; answering 7 gives 7 itself. The result
  // must belong to the same post, so an id from elsewhere is refused like a deleted one.
  const parent = sql.get`SELECT id, user_id FROM comments WHERE post_id = ${postId}
    AND id = (SELECT coalesce(parent_id, id) FROM comments WHERE id = ${id})`
  refuseUnless(parent, '这条评论已被删除')
  return parent as unknown as Parent
}

/** Only who has said something there can be answered. */
const findAddressee = ({ database: { sql } }: Server, { id, user_id }: Parent, named: number) =>
  sql.get`SELECT 1 FROM comments WHERE parent_id = ${id} AND user_id = ${named}` ? named : user_id

interface Addition {
  postId: number
  parentId: number | null
  addressee: number
  body: string
}

function addComment(author: Author, { postId, parentId, addressee, body }: Addition) {
  const { server, userId } = author
  const { sql } = server.database
  // The parent is compared with `IS` because it may be null, and `= NULL` would never match. A
  // comment sent again within the time of `lately` gets the first one's id and is neither counted
  // nor told twice.
  const stored = sql.get`SELECT id FROM comments WHERE user_id = ${userId} AND created_at > ${lately(server)}
    AND post_id = ${postId} AND parent_id IS ${parentId} AND reply_user_id = ${addressee} AND content = ${body}`
  if (stored) return Number(stored.id)
  server.tries.count('comments', { one: userId })
  noteFiles(server, 'Postcomments', undefined, body)
  const { lastInsertRowid } = sql.run`INSERT INTO comments (post_id, parent_id, user_id, reply_user_id, created_at, content)
    VALUES (${postId}, ${parentId}, ${userId}, ${addressee}, ${fromEpoch(server.world.now())}, ${body})`
  server.feed.notePost(postId)
  // Told only after the insert, since it needs the new id.
  tellOfComment(author, Number(lastInsertRowid))
  return Number(lastInsertRowid)
}

/** Its replies go with it: at once they belong to no post any more, and are then erased piece by piece. */
export function deleteComment({ server, userId }: Author, id: number) {
  const { sql } = server.database
  const comment = sql.get`SELECT user_id, post_id, parent_id, content FROM comments WHERE id = ${id}`
  // Deleting what is already gone does nothing, so a repeated request isn't refused.
  if (!comment) return
  refuseUnless(comment.user_id === userId, '只能删除自己的评论')
  const postId = Number(comment.post_id)
  // The negative id can't be that of a real post. When comment 40 goes, its replies move to post
  // -40, and the chore below is given -40 to find them. A reply has no replies of its own, so
  // nothing moves then.
  const replies = sql.all`UPDATE comments SET post_id = ${-id}, parent_id = NULL WHERE parent_id = ${id} RETURNING id`
  // The replies no longer carry this post's id when the chore erases them, so they are taken off
  // its number now.
  sql.run`UPDATE posts SET reply_number = reply_number - ${replies.length} WHERE id = ${postId}`
  giveUpFilesIn(server, userId, String(comment.content))
  sql.run`DELETE FROM comments WHERE id = ${id}`
  void server.chores.begin(server, 'eraseComments', userId, -id)
  // Quotes of the replies are dropped at once as well, though their rows may still wait for the
  // chore.
  dropQuotesOf(server, [id, ...replies.map((reply) => Number(reply.id))])
  server.feed.notePost(postId, [id, ...(comment.parent_id ? [Number(comment.parent_id)] : [])])
}
