import type { Step } from '../chores.ts'
import { noteFiles } from '../files/file-names.ts'
import { giveUpFilesIn } from '../files/unused-files.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { fromEpoch, laterThan } from '../time.ts'
import { writeBody } from './body.ts'
import { isChannel } from './channels.ts'
import { type Reactions, reactionsOf } from './reactions.ts'

interface StoredPost {
  id: number
  user_id: number
  channel_id: number
  created_at: string
  updated_at: string
  content: string
  share: number
}

/** In the order of the ids; what is gone is left out. */
export const postsWithIds = (author: Author, ids: number[]) =>
  asReadBy(author, author.server.database.sql.all`SELECT posts.* FROM json_each(${JSON.stringify(ids)})
    JOIN posts ON posts.id = value ORDER BY key`)

export const postWithId = (author: Author, id: number) => postsWithIds(author, [id])[0]

/** Stored posts as phones get them, with what the reader thinks of each. */
export function asReadBy({ server: { database: { sql } }, userId }: Author, posts: Record<string, unknown>[]) {
  const ids = JSON.stringify(posts.map(({ id }) => id))
  const own = sql.all`SELECT post_id AS id, kind FROM json_each(${ids}) CROSS JOIN post_reactions ON post_id = value AND user_id = ${userId}`
  return posts.map((post) => toWire(post as unknown as StoredPost, reactionsOf(userId, Number(post.id), own)))
}

const toWire = ({ share, ...post }: StoredPost, user_operate: Reactions) => ({
  ...post,
  title: null,
  read_number: 0,
  share_number: share,
  post_type: [],
  tags: [],
  index_words: [],
  reply: null,
  status: 'normal',
  expression: null,
  attribute: '{}',
  is_recommend: false,
  expression_array: [],
  user_operate,
})

export interface NewPost {
  /** The post's own id when it is edited. */
  channel_id?: number
  content?: unknown
  is_edit?: boolean
  /** That of the version that was edited. */
  updated_at?: string
}

export function savePost(author: Author, { channel_id = 0, content, is_edit, updated_at }: NewPost) {
  const body = writeBody(content)
  author.server.tries.countTexts(author.userId, body.length)
  const id = is_edit ? editPost(author, channel_id, body, updated_at) : addPost(author, channel_id, body)
  return postWithId(author, id)!
}

const tenMinutes = 600_000

/** Whoever waited in vain sends the same again: what came within these minutes is the same post or comment. */
export const lately = ({ world }: Server) => fromEpoch(world.now() - tenMinutes)

function addPost({ server, userId }: Author, channelId: number, body: string) {
  refuseUnless(isChannel(channelId), '没有这个频道')
  const { sql } = server.database
  const stored = sql.get`SELECT id FROM posts WHERE user_id = ${userId} AND created_at > ${lately(server)}
    AND channel_id = ${channelId} AND content = ${body}`
  if (stored) return Number(stored.id)
  server.tries.count('posts', { one: userId })
  const now = fromEpoch(server.world.now())
  noteFiles(server, 'PostModel', undefined, body)
  const { lastInsertRowid } = sql.run`INSERT INTO posts (channel_id, user_id, created_at, updated_at, content)
    VALUES (${channelId}, ${userId}, ${now}, ${now}, ${body})`
  return Number(lastInsertRowid)
}

function editPost({ server, userId }: Author, id: number, body: string, edited?: string) {
  const { sql } = server.database
  const post = sql.get`SELECT * FROM posts WHERE id = ${id}`
  refuseUnless(post, '这条动态已被删除')
  refuseUnless(post.user_id === userId, '只能编辑自己的动态')
  if (post.content === body) return id
  refuseUnless(!edited || edited === post.updated_at, '这条动态刚刚更新过，两处修改已合在一起，请看过后再发布')
  server.tries.count('posts', { one: userId })
  noteFiles(server, 'PostModel', String(post.content), body)
  const updatedAt = laterThan(String(post.updated_at), fromEpoch(server.world.now()))
  sql.run`UPDATE posts SET content = ${body}, updated_at = ${updatedAt} WHERE id = ${id}`
  server.feed.notePost(id)
  return id
}

/** Nobody sees its comments any more: they go piece by piece, and so do the files that nothing else shows, and what messages quote. */
export function deletePost({ server, userId }: Author, id: number) {
  const { sql } = server.database
  const post = sql.get`SELECT user_id, content FROM posts WHERE id = ${id}`
  if (!post) return
  refuseUnless(post.user_id === userId, '只能删除自己的动态')
  giveUpFilesIn(server, userId, String(post.content))
  sql.run`DELETE FROM posts WHERE id = ${id}`
  void server.chores.begin(server, 'eraseComments', userId, id)
  void server.chores.begin(server, 'dropQuotes', userId, id)
  server.feed.notePost(id)
}

/** A comment on a post that is gone, replies first: it may show thousands of files. */
export const eraseComments: Step = (server, { targetId: postId }) => {
  const { sql } = server.database
  const comment = sql.get`SELECT id, user_id, content FROM comments
    WHERE post_id = ${postId} ORDER BY parent_id DESC, id DESC LIMIT 1`
  if (!comment) return undefined
  giveUpFilesIn(server, Number(comment.user_id), String(comment.content))
  sql.run`DELETE FROM comments WHERE id = ${comment.id!}`
  return 0
}
