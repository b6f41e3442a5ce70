/*
 * Reads a page of posts for the whole community, a homepage, somebody's favorites or one channel.
 * The service asked for selects a query, the query gets the rows below the starting id, and these
 * are then completed for the reader and sent with their authors. Since pages go on by id, posts
 * that come or go in between shift nothing.
 */
import { publicUsers } from '../accounts/users.ts'
import type { Database } from '../database/database.ts'
import type { Author } from '../server.ts'
import { channelNamed } from './channels.ts'
import { type Page, pageRows, startOf } from './page.ts'
import { asReadBy } from './posts.ts'

export interface FeedPage extends Page {
  service: string
  /** On a homepage its owner's id. */
  channel_id?: number
}

/** The newest first. */
export function readFeed(author: Author, { service, channel_id = 0, ...page }: FeedPage) {
  // A name that is no service is taken for a channel's identify. Object.hasOwn keeps a name such
  // as toString from finding what every object inherits.
  const find = Object.hasOwn(services, service) ? services[service]! : findOfChannel(service)
  const posts = asReadBy(author, find(author.server.database.sql, startOf(page), channel_id))
  return { posts, users: publicUsers(author.server, posts.map(({ user_id }) => user_id)) }
}

type Find = (sql: Database['sql'], before: number, ownerId: number) => Record<string, unknown>[]

const services: Record<string, Find> = {
  getWishingTree: (sql, before) => sql.all`SELECT * FROM posts WHERE id < ${before} ORDER BY id DESC LIMIT ${pageRows}`,
  homepage_vlog: (sql, before, ownerId) => sql.all`SELECT * FROM posts
    WHERE user_id = ${ownerId} AND id < ${before} ORDER BY id DESC LIMIT ${pageRows}`,
  // Sorted and continued by the id of the post, not by when it was marked, so the favorites page
  // like the other feeds.
  homepage_favorite: (sql, before, ownerId) => sql.all`SELECT posts.* FROM post_reactions AS own JOIN posts ON id = post_id
    WHERE own.user_id = ${ownerId} AND kind = 'favorite' AND post_id < ${before} ORDER BY post_id DESC LIMIT ${pageRows}`,
}

/**
 * Looks the channel up before any query is built, so an unknown name is refused at once.
 */
function findOfChannel(identify: string): Find {
  const { id } = channelNamed(identify)
  return (sql, before) =>
    sql.all`SELECT * FROM posts WHERE channel_id = ${id} AND id < ${before} ORDER BY id DESC LIMIT ${pageRows}`
}
