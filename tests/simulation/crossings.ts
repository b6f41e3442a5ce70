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
  private known = new Map<string, string>()
  private lost = new Set<string>()

  constructor(server: Server) {
    this.server = server
    const { sql } = server.database
    sql.run`CREATE TABLE replaced (kind, uuid, sentAt, before, after, standingAt)`
    sql.run`CREATE TRIGGER note_replaced AFTER UPDATE OF content ON rows BEGIN
      INSERT INTO replaced VALUES (old.kind, old.uuid, new.edited_at, old.content, new.content, old.updated_at); END`
  }

  hearStored(table: string, { uuid, updatedAt, knownAt, shared }: Version) {
    this.look()
    this.known.set(nameOf(table, uuid, updatedAt, JSON.stringify(shared)), knownAt)
  }

  get lostWords(): ReadonlySet<string> {
    this.look()
    return this.lost
  }

  /** What the phones know by now is what they knew when they sent it. */
  private look() {
    const { sql } = this.server.database
    for (const it of sql.all`SELECT * FROM replaced` as unknown as Replaced[])
      if (this.isCrossing(it)) this.lost = this.lost.union(wordsIn(it.before).difference(wordsIn(it.after)))
    sql.run`DELETE FROM replaced`
  }

  private isCrossing({ kind, uuid, sentAt, after, standingAt }: Replaced) {
    return this.known.get(nameOf(kind, uuid, sentAt, after))! < standingAt
  }
}

/** Two phones that join the same version give theirs the same time. */
const nameOf = (table: string, uuid: number, time: string, text: string) =>
  [table, uuid, time, ...[...wordsIn(text)].sort()].join()

/** But for those that the assistant quotes. */
const wordsIn = (text: string) => new Set(text.replaceAll(/「[^」]*」/g, '').match(/word \d+元/g))
