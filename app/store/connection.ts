import type { Store } from './store.ts'

let current: Store | undefined

/** This thread's way to the database. */
export function connection(): Store {
  if (!current) throw new Error('The database is not open yet')
  return current
}

export function setConnection(store: Store | undefined) {
  current = store
}
