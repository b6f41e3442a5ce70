/*
 * Reads the comments on a post, or the replies to one comment, a page at a time. Both lists first
 * select ids and then let commentsWithIds load the rows together with the reader's own reactions,
 * so the form of a comment is settled in one place. The answer also carries the users named by the
 * rows and their embedded replies. A full page counts as having more, so a list that ends exactly
 * there costs one further request, which comes back empty.
 */
import { publicUsers } from '../accounts/users.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { type Page, pageRows, startOf } from './page.ts'
import { type Reactions, reactionsOf } from './reactions.ts'

/** What is embedded in its comment, before the reader asks for more. */
const firstReplies = 2

const levels = { post: 0, reply: 2 } as const

export interface CommentPage extends Page {
  channel_type?: number
  /** The comment's id when its replies are asked for. */
  post_id: number
}

/**
 * Anything but 2, a missing channel_type included, is read as a request for the comments directly
 * on a post.
 */
export const listComments = (author: Author, asked: CommentPage) =>
  asked.channel_type === levels.reply ? listReplies(author, asked) : listTopLevel(author, asked)

/** The newest first, each with its oldest replies. */
function listTopLevel(author: Author, { post_id, ...page }: CommentPage) {
  const { sql } = author.server.database
  refuseUnless(sql.get`SELECT 1 FROM posts WHERE id = ${post_id}`, '这条动态已被删除')
  // Goes on by id and not by offset, so comments that are added or deleted between two pages
  // neither repeat nor skip a row.
  const ids = sql.all`SELECT id FROM comments
    WHERE post_id = ${post_id} AND parent_id IS NULL AND id < ${startOf(page)} ORDER BY id DESC LIMIT ${pageRows}`
  const comments = commentsWithIds(author, ids.map(({ id }) => Number(id)))
  return answerWith(author.server, comments.map((comment) => ({ ...comment, reply_array: repliesOf(author, comment, firstReplies) })))
}

/** The oldest first. */
const listReplies = (author: Author, { post_id: id, last_id }: CommentPage) =>
  answerWith(author.server, repliesOf(author, { id }, pageRows, last_id))

/**
 * Serves both the embedded replies and the pages of replies. Ids rise from the oldest on, so the
 * last id a phone has is where the next page starts; with after at 0 it starts from the beginning.
 */
function repliesOf(author: Author, { id, reply_number }: { id: number; reply_number?: number }, most: number, after = 0) {
  // Spares a query for a comment known to have no replies. listReplies passes no number, and
  // undefined must go on to the query.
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

/**
 * A reply_user_id of 0 means that nobody in particular is answered, so it must not be looked up as
 * a user.
 */
export const namedIn = ({ user_id, reply_user_id }: Comment) => (reply_user_id ? [user_id, reply_user_id] : [user_id])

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

/**
 * Gives the comments in the order of the ids, which is why the callers' sorting survives. An id
 * without a comment or without its post drops out, so the result can be shorter than the list
 * asked for.
 */
export function commentsWithIds({ server: { database: { sql } }, userId }: Author, ids: number[]) {
  const asked = JSON.stringify(ids)
  // The key of json_each is the position in the array, and sorting by it restores the order asked
  // for. Passing the ids as one JSON text keeps the statement the same for a list of any length.
  const comments = sql.all`SELECT comments.*, channel_id FROM json_each(${asked})
    JOIN comments ON comments.id = value JOIN posts ON posts.id = post_id ORDER BY key`
  // In SQLite a CROSS JOIN fixes the order of the tables: the few ids come first, and reactions
  // are looked up for them.
  const own = sql.all`SELECT comment_id AS id, kind FROM json_each(${asked})
    CROSS JOIN comment_reactions ON comment_id = value AND user_id = ${userId}`
  return comments.map((comment) => toWire(comment as unknown as StoredComment, reactionsOf(userId, Number(comment.id), own)))
}

/**
 * Drops the report count, which the reader is not to see, and turns a missing parent into 0. The
 * level follows from the parent too: a comment on a post gets 0, a reply gets 2.
 */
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
