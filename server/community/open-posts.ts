import { type Connection, push } from '../socket/connection.ts'
import { postWithId } from './posts.ts'

/** From now on the phone hears what others do to the post. */
export function openPost(connection: Connection, id: number) {
  connection.openPosts.add(id)
  pushPost(connection, id)
}

/** How the post stands, and what the reader himself thinks of it. */
export function pushPost(connection: Connection, id: number) {
  const post = connection.openPosts.has(id) && postWithId(connection, id)
  if (post) push(connection, 'PostModel', post)
}
