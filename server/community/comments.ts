import { publicUsers } from '../accounts/users.ts'
import { noteFiles } from '../files/file-names.ts'
import { tellOfComment } from '../messages/tell.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { fromEpoch } from '../time.ts'
import { writeBody } from './body.ts'
import { type Page, pageRows, startOf } from './page.ts'
import { lately } from './posts.ts'
import { type Reactions, reactionsOf } from './reactions.ts'

/** What is embedded in its comment, before the reader asks for more. */
const firstReplies = 2

const levels = { post: 0, reply: 2 } as const

export interface CommentPage extends Page {
  channel_type?: number
  /** The comment's id when its replies are asked for. */
  post_id: number
}

export const listComments = (author: Author, asked: CommentPage) =>
  asked.channel_type === levels.reply ? listReplies(author, asked) : listTopLevel(author, asked)

/** The newest first, each with its oldest replies. */
function listTopLevel(author: Author, { post_id, ...page }: CommentPage) {
  const { sql } = author.server.database
  refuseUnless(sql.get`SELECT 1 FROM posts WHERE id = ${post_id}`, '这条动态已被删除')
  const ids = sql.all`SELECT id FROM comments
    WHERE post_id = ${post_id} AND parent_id IS NULL AND id < ${startOf(page)} ORDER BY id DESC LIMIT ${pageRows}`
  const comments = commentsWithIds(author, ids.map(({ id }) => Number(id)))
  return answerWith(author.server, comments.map((comment) => ({ ...comment, reply_array: repliesOf(author, comment, firstReplies) })))
}

/** The oldest first. */
const listReplies = (author: Author, { post_id: id, last_id }: CommentPage) =>
  answerWith(author.server, repliesOf(author, { id }, pageRows, last_id))

function repliesOf(author: Author, { id, reply_number }: { id: number; reply_number?: number }, most: number, after = 0) {
  if (reply_number === 0) return []
  const ids = author.server.database.sql.all`SELECT id FROM comments
    WHERE parent_id = ${id} AND id > ${after} ORDER BY id LIMIT ${most}`
  return commentsWithIds(author, ids.map(({ id }) => Number(id)))
}

interface Comment {
  id: number
  user_id: number
  reply_user_id: number
  reply_number: number
  reply_array: Comment[]
  [key: string]: unknown
}

/** With everybody whom the rows name. */
const answerWith = (server: Server, data: Comment[]) => ({
  has_more: data.length === pageRows,
  users: publicUsers(server, data.flatMap((comment) => [comment, ...comment.reply_array]).flatMap(namedIn)),
  data,
})

const namedIn = ({ user_id, reply_user_id }: Comment) => (reply_user_id ? [user_id, reply_user_id] : [user_id])

interface StoredComment {
  id: number
  post_id: number
  channel_id: number
  parent_id: number | null
  user_id: number
  reply_user_id: number
  created_at: string
  content: string
  like: number
  report: number
  reply_number: number
}

function commentsWithIds({ server: { database: { sql } }, userId }: Author, ids: number[]) {
  const asked = JSON.stringify(ids)
  const comments = sql.all`SELECT comments.*, channel_id FROM json_each(${asked})
    JOIN comments ON comments.id = value JOIN posts ON posts.id = post_id ORDER BY key`
  const own = sql.all`SELECT comment_id AS id, kind FROM json_each(${asked})
    CROSS JOIN comment_reactions ON comment_id = value AND user_id = ${userId}`
  return comments.map((comment) => toWire(comment as unknown as StoredComment, reactionsOf(userId, Number(comment.id), own)))
}

const toWire = ({ report: _, parent_id, ...comment }: StoredComment, user_operate: Reactions): Comment => ({
  ...comment,
  updated_at: comment.created_at,
  parent_id: parent_id ?? 0,
  status: 'normal',
  channel_type: parent_id ? levels.reply : levels.post,
  Deleted: null,
  reply_array: [],
  user_operate,
})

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
  const stored = sql.get`SELECT id FROM comments WHERE user_id = ${userId} AND created_at > ${lately(server)}
    AND post_id = ${postId} AND parent_id IS ${parentId} AND reply_user_id = ${addressee} AND content = ${body}`
  if (stored) return Number(stored.id)
  noteFiles(server, 'Postcomments', undefined, body)
  const { lastInsertRowid } = sql.run`INSERT INTO comments (post_id, parent_id, user_id, reply_user_id, created_at, content)
    VALUES (${postId}, ${parentId}, ${userId}, ${addressee}, ${fromEpoch(server.world.now())}, ${body})`
  server.feed.notePost(postId)
  tellOfComment(author, Number(lastInsertRowid))
  return Number(lastInsertRowid)
}

/** Its replies go with it. */
export function deleteComment({ server, userId }: Author, id: number) {
  const { sql } = server.database
  const comment = sql.get`SELECT user_id, post_id FROM comments WHERE id = ${id}`
  if (!comment) return
  refuseUnless(comment.user_id === userId, '只能删除自己的评论')
  const gone = sql.all`SELECT content FROM comments WHERE (id = ${id} OR parent_id = ${id}) AND content LIKE '%upload%'`
  for (const { content } of gone) noteFiles(server, 'Postcomments', String(content))
  sql.run`DELETE FROM comments WHERE id = ${id}`
  server.feed.notePost(Number(comment.post_id))
}
