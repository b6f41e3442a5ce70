import type { Server } from '#server/server.ts'
import type { Version } from './code/contents.ts'

interface Replaced {
  kind: string
  uuid: number
  /** The time that the phone gave to the version that came. */
  sentAt: string
  /** The version that stood, and the one that stands. */
  before: string
  after: string
  standingAt: string
}

/** Knows which words went under at the server because two versions crossed on their way: the later stands whole. */
export class Crossings {
  private server: Server
  /** The time of the last version from the server that went into each version of a phone. */
  private known = new Map<string, string[]>()

  constructor(server: Server) {
    this.server = server
    const { sql } = server.database
    sql.run`CREATE TABLE replaced (kind, uuid, sentAt, before, after, standingAt)`
    sql.run`CREATE TRIGGER note_replaced AFTER UPDATE OF content ON rows BEGIN
      INSERT INTO replaced VALUES (old.kind, old.uuid, new.edited_at, old.content, new.content, old.updated_at); END`
  }

  hearStored(table: string, { uuid, updatedAt, knownAt }: Version) {
    const key = `${table} ${uuid} ${updatedAt}`
    this.known.set(key, [...(this.known.get(key) ?? []), knownAt])
  }

  get lostWords(): Set<string> {
    const replaced = this.server.database.sql.all`SELECT * FROM replaced` as unknown as Replaced[]
    const lost = replaced.filter((it) => this.isCrossing(it)).map(({ before, after }) => wordsIn(before).difference(wordsIn(after)))
    return lost.reduce((all, words) => all.union(words), new Set())
  }

  private isCrossing({ kind, uuid, sentAt, standingAt }: Replaced) {
    return this.known.get(`${kind} ${uuid} ${sentAt}`)?.some((knownAt) => knownAt < standingAt)
  }
}

const wordsIn = (text: string) => new Set(text.match(/word \d+/g))
