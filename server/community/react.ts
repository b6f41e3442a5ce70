/*
 * Sets or takes back a user's reaction to a post or a comment, and deletes either of them when
 * that is the operation. `react` turns the sent flag into a stored kind, lets `setOnPost` or
 * `setOnComment` write it, and afterwards tells of it if it was switched on. For comments only a
 * like is told.
 */
import { tellOfCommentLike, tellOfPost } from '../messages/tell.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author } from '../server.ts'
import { deletePost } from './posts.ts'
import { deleteComment } from './write-comments.ts'

/**
 * From the flags that phones send to the kinds in the database. `reactionsOf` looks for the same
 * words, so a kind changed here must change there as well.
 */
const kinds = {
  is_like: 'like',
  is_dislike: 'dis_like',
  is_love: 'love',
  is_favorite: 'favorite',
  is_share: 'share',
  is_report: 'report',
} as const

type Operation = keyof typeof kinds

export type Reaction = { [O in Operation]?: boolean | null } & {
  operation?: Operation | 'delete'
  operation_type?: 'post' | 'comment'
  post_id?: number
}

/** Takes the state that is sent, however often it comes; without one it is meant. */
export function react(author: Author, sent: Reaction) {
  const { operation = 'is_like', operation_type = 'post', post_id: id = 0 } = sent
  const isPost = operation_type === 'post'
  // A deletion leaves before the check of kinds, which doesn't know it, and before the count of
  // reactions.
  if (operation === 'delete') return isPost ? deletePost(author, id) : deleteComment(author, id)
  // The type doesn't hold for what arrives at run time. `Object.hasOwn` also turns away inherited
  // names such as `toString`.
  refuseUnless(Object.hasOwn(kinds, operation), '此功能暂未开放')
  author.server.tries.count('reactions', { one: author.userId })
  // Null counts as missing: `is_like` with null or without a flag sets the like, and only false
  // takes it back.
  const isOn = sent[operation] ?? true
  const kind = kinds[operation]
  if (isPost) setOnPost(author, id, kind, isOn)
  else setOnComment(author, id, kind, isOn)
  if (!isOn) return
  if (isPost) tellOfPost(author, id, kind)
  else if (kind === 'like') tellOfCommentLike(author, id)
}

function setOnPost({ server, userId }: Author, id: number, kind: string, isOn: boolean) {
  const { sql } = server.database
  // Selecting from `posts` inserts nothing when the post is gone. A repeated state changes no row
  // either, and then the feed hears nothing.
  const { changes } = isOn
    ? sql.run`INSERT OR IGNORE INTO post_reactions (user_id, kind, post_id)
        SELECT ${userId}, ${kind}, id FROM posts WHERE id = ${id}`
    : sql.run`DELETE FROM post_reactions WHERE user_id = ${userId} AND kind = ${kind} AND post_id = ${id}`
  if (changes) server.feed.notePost(id)
}

function setOnComment({ server: { database: { sql } }, userId }: Author, id: number, kind: string, isOn: boolean) {
  // As with posts, a comment that no longer exists gets no reaction.
  if (isOn)
    sql.run`INSERT OR IGNORE INTO comment_reactions (user_id, kind, comment_id)
      SELECT ${userId}, ${kind}, id FROM comments WHERE id = ${id}`
  else sql.run`DELETE FROM comment_reactions WHERE user_id = ${userId} AND kind = ${kind} AND comment_id = ${id}`
}
