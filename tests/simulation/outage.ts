/*
 * Two triggers read a one-row flag table before each insert or update on `rows` and abort the
 * statement while the flag is 1; reads and deletes still work. The flag lies in the database, so a
 * restart on the same data keeps it.
 */
import type { Core } from '#server/core.ts'

/** While it lasts the server answers, but can store nothing. */
export class Outage {
  private readonly core: () => Core

  constructor(core: () => Core) {
    this.core = core
    const { sql } = this
    sql.run`CREATE TABLE outage (lasts)`
    sql.run`INSERT INTO outage VALUES (0)`
    sql.run`CREATE TRIGGER refuse_new BEFORE INSERT ON rows WHEN (SELECT lasts FROM outage)
      BEGIN SELECT RAISE(ABORT, 'outage'); END`
    sql.run`CREATE TRIGGER refuse_edit BEFORE UPDATE ON rows WHEN (SELECT lasts FROM outage)
      BEGIN SELECT RAISE(ABORT, 'outage'); END`
  }

  private get sql() {
    return this.core().server.database.sql
  }

  get lasts() {
    return this.sql.get`SELECT lasts FROM outage`!.lasts === 1
  }

  set lasts(lasts: boolean) {
    this.sql.run`UPDATE outage SET lasts = ${Number(lasts)}`
  }
}
