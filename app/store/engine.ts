import { explain } from './faults.ts'

export type SqlValue = string | number | null

export interface Statement {
  run(values: readonly SqlValue[]): void
  all(values: readonly SqlValue[]): SqlValue[][]
  finalize(): void
}

/** One synchronous connection to one SQLite file: in the browser's database worker, or in a Node process. */
export abstract class Engine {
  private statements = new Map<string, Statement>()

  protected abstract prepare(sql: string): Statement
  protected abstract disconnect(): void

  run(sql: string, values: readonly SqlValue[] = []) {
    this.attempt(() => this.statement(sql).run(values))
  }

  all(sql: string, values: readonly SqlValue[] = []) {
    return this.attempt(() => this.statement(sql).all(values))
  }

  /** All or nothing. */
  transact<T>(work: () => T): T {
    this.run('BEGIN IMMEDIATE')
    try {
      const result = work()
      this.run('COMMIT')
      return result
    } catch (error) {
      this.rollBack()
      throw error
    }
  }

  close() {
    for (const statement of this.statements.values()) statement.finalize()
    this.statements.clear()
    this.disconnect()
  }

  protected explain(error: unknown) {
    return explain(error)
  }

  private attempt<T>(work: () => T): T {
    try {
      return work()
    } catch (error) {
      throw this.explain(error)
    }
  }

  /** A full disk makes SQLite end the transaction itself; then there is nothing left to roll back. */
  private rollBack() {
    try {
      this.run('ROLLBACK')
    } catch {
      return
    }
  }

  private statement(sql: string) {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}
