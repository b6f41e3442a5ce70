import type { Database } from '#server/database/database.ts'

/** While it lasts the server answers, but can store nothing. */
export class Outage {
  private readonly sql: Database['sql']

  constructor({ sql }: Database) {
    this.sql = sql
    sql.run`CREATE TABLE outage (lasts)`
    sql.run`INSERT INTO outage VALUES (0)`
    sql.run`CREATE TRIGGER refuse_new BEFORE INSERT ON rows WHEN (SELECT lasts FROM outage)
      BEGIN SELECT RAISE(ABORT, 'outage'); END`
    sql.run`CREATE TRIGGER refuse_edit BEFORE UPDATE ON rows WHEN (SELECT lasts FROM outage)
      BEGIN SELECT RAISE(ABORT, 'outage'); END`
  }

  get lasts() {
    return this.sql.get`SELECT lasts FROM outage`!.lasts === 1
  }

  set lasts(lasts: boolean) {
    this.sql.run`UPDATE outage SET lasts = ${Number(lasts)}`
  }
}
