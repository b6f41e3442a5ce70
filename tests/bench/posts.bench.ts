/*
 * Times a page of posts on a server filled for this purpose, once through answerRequest and once
 * through the statements in readBare, and reports the two medians as value and baseline. The
 * database lies in a new temporary folder, which is removed once the core is closed. The reader is
 * user 1 on both ways, and fill gives that user reactions to find.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findOrMakeUser } from '#server/accounts/users.ts'
import { Core } from '#server/core.ts'
import type { Server } from '#server/server.ts'
import type { Connection, Message } from '#server/socket/connection.ts'
import { answerRequest } from '#server/socket/requests.ts'
import { median, type Figure } from './figure.ts'

const rounds = 301
const people = 1000

/** Pages from the middle of all posts, beside the bare statements that read the same rows. */
export async function measure(count = 100_000): Promise<Figure[]> {
  const folder = await mkdtemp(join(tmpdir(), 'posts-bench-'))
  const core = new Core({ database: join(folder, 'server.db') })
  const { server } = core
  fill(server, count)
  const device = { id: 1, uuid: '', publicKey: '', pushId: null, info: '' }
  const send = ({ response, data }: Message) => {
    // Any other response ends the measurement, so a refused request can't pass for a quick one.
    if (response !== 'RespPostList') throw new Error(JSON.stringify(data))
    // The text is thrown away, but making it counts, as it does in read.
    JSON.stringify(data)
  }
  const connection: Connection = { server, device, userId: 1, origin: '', openPosts: new Set(), recordings: new Map(), send }
  const answer = (last_id: number) => {
    const data = { service: 'getWishingTree', op: 'pull_down', last_id }
    return answerRequest(connection, 1, { request: 'ReqPost', calendarId: 0, data })
  }
  const read = async (last_id: number) => JSON.stringify(readBare(server, last_id))

  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < rounds; round++) {
    for (const [index, way] of [answer, read].entries()) {
      const start = performance.now()
      // No starting id is used twice: round 0 asks below 100,000 and 99,900, round 1 below 99,800
      // and 99,700. The last round gets down to 39,900, so a count has to be above 60,100 to keep
      // the ids positive.
      await way(count - round * 200 - index * 100)
      times[index]!.push(performance.now() - start)
    }
  }
  core.close()
  await rm(folder, { recursive: true })
  const [value, baseline] = times.map(median)
  return [{ name: `a page of ${count} posts answered, not the bare statements`, unit: 'ms', value: value!, baseline, goal: 2 }]
}

/** Somebody loves each of them; the reader keeps every tenth. */
export function fill(server: Server, count: number) {
  const { database } = server
  const { sql } = database
  // One transaction commits all rows together, not each insert by itself.
  database.transaction(() => {
    for (let person = 1; person <= people; person++) findOrMakeUser(server, `phone:${person}`)
    const content = JSON.stringify({ say: '今天的云像一把水壶，壶嘴朝东。'.repeat(4), images: ['http://here/upload/post/x/1-2.jpg'] })
    // Post 1 belongs to user 8 and post 2 to user 15. As 7 and 1,000 share no divisor, ten posts
    // in a row have ten different authors.
    for (let post = 1; post <= count; post++)
      sql.run`INSERT INTO posts (channel_id, user_id, created_at, updated_at, content)
        VALUES (1, ${1 + ((post * 7) % people)}, '2024-01-01', '2024-01-01', ${content})`
    // Post 1 is loved by user 14; the reader's own turn comes with each thousandth post.
    sql.run`INSERT INTO post_reactions (user_id, kind, post_id) SELECT 1 + id * 13 % ${people}, 'love', id FROM posts`
    sql.run`INSERT INTO post_reactions (user_id, kind, post_id) SELECT 1, 'favorite', id FROM posts WHERE id % 10 = 0`
  })
}

/** The posts, what the reader thinks of them, and their authors. */
function readBare({ database: { sql } }: Server, before: number) {
  const posts = sql.all`SELECT * FROM posts WHERE id < ${before} ORDER BY id DESC LIMIT 10`
  // The ids travel as one JSON parameter, however many there are. CROSS JOIN makes SQLite begin
  // with them and look up the reactions for each.
  const reactions = sql.all`SELECT post_id, kind FROM json_each(${JSON.stringify(posts.map(({ id }) => id))})
    CROSS JOIN post_reactions ON post_id = value AND user_id = 1`
  const authors = sql.all`SELECT record FROM json_each(${JSON.stringify(posts.map(({ user_id }) => user_id))})
    JOIN users ON users.id = value`
  return { posts, reactions, authors }
}
