import { traceOf } from './refusal.ts'
import type { Server } from './server.ts'
import { commit } from './sync/feed.ts'
import { longestPiece } from './turns.ts'
import { sleep } from './world.ts'

interface Chore {
  userId: number
  /** What it is about, such as a calendar; 0 if it is about the user. */
  targetId: number
  /** How far it is done; 0 at first. */
  done: number
}

/** Does a little of it, and says how far it is done then; nothing when all is. */
export type Step = (server: Server, chore: Chore) => number | undefined

const nextTry = 10_000

/**
 * What takes longer than a turn, and must be finished all the same. It is noted together with the change that asks for
 * it, done piece by piece, and gone on with at the next start if the server was stopped meanwhile.
 */
export class Chores {
  private readonly steps: Record<string, Step>

  constructor(steps: Record<string, Step>) {
    this.steps = steps
  }

  /** Within a transaction. What is short is done there; the promise is kept when all is. */
  begin(server: Server, name: string, userId: number, targetId = 0) {
    const { lastInsertRowid } = server.database.sql
      .run`INSERT INTO chores (name, user_id, target_id) VALUES (${name}, ${userId}, ${targetId})`
    const id = Number(lastInsertRowid)
    const isLeft = this.doSome(server, id)
    return isLeft ? server.world.pause(0).then(() => this.finish(server, id, userId)) : Promise.resolve()
  }

  /** Those that the last run of the server has left. */
  goOn(server: Server) {
    for (const { id, user_id } of server.database.sql.all`SELECT id, user_id FROM chores`)
      void this.finish(server, Number(id), Number(user_id))
  }

  private async finish(server: Server, id: number, userId: number) {
    for (let isLeft = true; isLeft;) {
      await server.turns.take(userId)
      if (!server.database.isOpen) return
      try {
        isLeft = server.database.lightly(() => commit(server, 0, () => this.doSome(server, id)))
      } catch (error) {
        server.world.log(`a chore waits: ${traceOf(error)}`)
        await sleep(server.world, nextTry)
      }
    }
  }

  /** False when nothing is left of it. */
  private doSome(server: Server, id: number) {
    const { sql } = server.database
    const chore = sql.get`SELECT name, user_id AS userId, target_id AS targetId, done FROM chores WHERE id = ${id}`
    if (!chore) return false
    const { name, ...next } = chore as unknown as Chore & { name: string }
    const end = server.world.steady() + longestPiece
    while (server.world.steady() < end) {
      const done = this.steps[name]!(server, next)
      if (done === undefined) {
        sql.run`DELETE FROM chores WHERE id = ${id}`
        return false
      }
      next.done = done
    }
    sql.run`UPDATE chores SET done = ${next.done} WHERE id = ${id}`
    return true
  }
}
