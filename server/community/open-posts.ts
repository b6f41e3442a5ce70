import { type Connection, push } from '../socket/connection.ts'
import { commentsWithIds } from './comments.ts'
import { postWithId } from './posts.ts'
import { gone } from './gone.ts'

/** From now on the phone hears what others do to the post. */
export function openPost(connection: Connection, id: number) {
  connection.openPosts.add(id)
  pushPost(connection, id)
}

/** How the post and these of its comments stand, and what the reader himself thinks of them. */
export function pushPost(connection: Connection, id: number, commentIds: number[] = []) {
  if (!connection.openPosts.has(id)) return
  const comments = new Map(commentsWithIds(connection, commentIds).map((comment) => [comment.id, comment]))
  for (const id of commentIds) push(connection, 'Postcomments', comments.get(id) ?? gone(connection.server, id))
  showPost(connection, id)
}

export const showPost = (connection: Connection, id: number) =>
  push(connection, 'PostModel', postWithId(connection, id) ?? gone(connection.server, id))
