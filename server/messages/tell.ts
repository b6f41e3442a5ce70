import type { Author } from '../server.ts'
import { today } from '../time.ts'
import { leaveMessage, type MessageOptions, type Words } from './leave-message.ts'

/** What somebody does to another that is told to him once a day: as which kind of message, and what it says after the name. */
const acts = {
  love: ['post_love', '喜欢了你的动态'],
  favorite: ['favorite', '收藏了你的动态'],
  like: ['like', '赞了你的动态'],
  comment_like: ['like', '赞了你的评论'],
  visitor: ['visitor', '来过你的主页'],
  home_like: ['home_like', '给你的主页送了爱心'],
} as const
type Act = keyof typeof acts

export function tellOfPost(author: Author, id: number, act: string) {
  const post = author.server.database.sql.get`SELECT user_id, content FROM posts WHERE id = ${id}`
  if (!post || !Object.hasOwn(acts, act)) return
  tellOnce(author, act as Act, Number(post.user_id), id, { post_id: id, references_content: wordsOf(post) })
}

export function tellOfCommentLike(author: Author, id: number) {
  // One that is still being erased belongs to no post any more.
  const comment = author.server.database.sql.get`SELECT comments.user_id, post_id, comments.content
    FROM comments JOIN posts ON posts.id = post_id WHERE comments.id = ${id}`
  if (!comment) return
  const options = { post_id: Number(comment.post_id), comment_id: id, references_content: wordsOf(comment) }
  tellOnce(author, 'comment_like', Number(comment.user_id), id, options)
}

export const tellOfVisit = (author: Author, ownerId: number) => tellOnce(author, 'visitor', ownerId, ownerId, {})

/** Names all who have given some today. */
export function tellOfHearts(author: Author, ownerId: number) {
  const { server, userId } = author
  const others = server.database.sql.all`SELECT sender_id FROM told
    WHERE receiver_id = ${ownerId} AND kind = 'home_like' AND day = ${today(server.world)}`
  tellOnce(author, 'home_like', ownerId, ownerId, { users: [...others.map(({ sender_id }) => Number(sender_id)), userId] })
}

function tellOnce(author: Author, act: Act, receiverId: number, targetId: number, options: MessageOptions) {
  const { server, userId } = author
  if (receiverId === userId) return
  const isNew = server.database.sql.get`INSERT INTO told (sender_id, receiver_id, kind, target_id, day)
    VALUES (${userId}, ${receiverId}, ${act}, ${targetId}, ${today(server.world)})
    ON CONFLICT DO UPDATE SET day = excluded.day WHERE day <> excluded.day RETURNING 1`
  const [type, title] = acts[act]
  if (isNew) tell(author, receiverId, type, title, options)
}

/** Whoever is answered hears of it, else the author of the post. */
export function tellOfComment(author: Author, id: number) {
  const { sql } = author.server.database
  const { post_id, parent_id, reply_user_id, content } = sql.get`SELECT * FROM comments WHERE id = ${id}`!
  const answered = sql.get`SELECT user_id, content FROM comments
    WHERE (id = ${parent_id!} OR parent_id = ${parent_id!}) AND user_id = ${reply_user_id!} AND id < ${id} ORDER BY id DESC`
  const about = answered ?? sql.get`SELECT user_id, content FROM posts WHERE id = ${post_id!}`!
  const options = { post_id: Number(post_id), comment_id: id, reply_content: wordsOf({ content }), references_content: wordsOf(about) }
  const title = answered ? '回复了你的评论' : '评论了你的动态'
  if (about.user_id !== author.userId) tell(author, Number(about.user_id), 'comment', title, options)
}

const tell = ({ server, userId }: Author, receiverId: number, msg_type: string, title: string, options: MessageOptions) =>
  leaveMessage(server, receiverId, { user_id: userId, msg_type, title, content: '', options: JSON.stringify(options) })

/** What is longer is read in its post: a thousand long comments would take minutes to arrive. */
const quotedLetters = 1000

function wordsOf({ content }: Record<string, unknown>): Words {
  const letters = [...JSON.parse(String(content)).say]
  return { say: letters.slice(0, quotedLetters).join('') + (letters.length > quotedLetters ? '…' : '') }
}
