/*
 * An update trigger copies the old content of a row into `earlier`, and `find` searches every
 * table as JSON together with the given lines, so a word that was overwritten later still turns
 * up, once however often it was kept.
 */
import type { Core } from '#server/core.ts'

/** Finds private words that the server keeps, wherever they lie, or has kept. */
export class Leaks {
  private readonly core: () => Core

  constructor(core: () => Core) {
    this.core = core
    const { sql } = this
    sql.run`CREATE TABLE earlier (content)`
    sql.run`CREATE TRIGGER note_earlier AFTER UPDATE OF content ON rows BEGIN INSERT INTO earlier VALUES (old.content); END`
  }

  private get sql() {
    return this.core().server.database.sql
  }

  find(lines: readonly string[]): string[] {
    const tables = this.sql.all`SELECT name FROM sqlite_schema WHERE type = 'table'`
    const texts = [...lines, ...tables.map(({ name }) => JSON.stringify(this.rowsOf(String(name))))]
    const found = texts.flatMap((text) => text.match(/(secret|whisper) \d+/g) ?? [])
    return [...new Set(found)].map((words) => `${words} was kept at the server`)
  }

  private rowsOf(table: string) {
    // A table name can't be a bound value, so this array with its own `raw` poses as a template
    // without values.
    const statement = [`SELECT * FROM "${table}"`]
    return this.sql.all(Object.assign(statement, { raw: statement }))
  }
}
