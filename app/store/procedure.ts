import { connection } from './connection.ts'
import type { SaveOptions } from './row.ts'
import type { Transaction } from './transaction.ts'

type Run = (transaction: Transaction, args: never) => unknown

/** Thrown by a procedure that needs something which is still being loaded: it runs again when that is there. */
export class NotYet extends Error {
  readonly ready: Promise<unknown>

  constructor(ready: Promise<unknown>) {
    super('Not loaded yet')
    this.ready = ready
  }
}

const procedures = new Map<string, Run>()

/**
 * Work that must look up and write together. It runs inside the database worker, at once and all or nothing,
 * so its arguments and its result are plain data and it never waits.
 */
export function defineProcedure<A, R>(name: string, run: (transaction: Transaction, args: A) => R) {
  if (procedures.has(name)) throw new Error(`Two procedures are named ${name}`)
  procedures.set(name, run as Run)
  return (args: A, options: Pick<SaveOptions, 'silent'> = {}): Promise<R> =>
    connection().run(name, args, options) as Promise<R>
}

export function procedureNamed(name: string) {
  const run = procedures.get(name)
  if (!run) throw new Error(`There is no procedure ${name}`)
  return run as (transaction: Transaction, args: unknown) => unknown
}
