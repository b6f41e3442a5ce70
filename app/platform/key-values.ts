import { createStore, del, entries, get, set, update } from 'idb-keyval'
import { explainQuota } from '#app/base/storage-error.ts'

/** A few values under names, kept by the origin; in Node they live as long as the process. */
export interface KeyValues {
  entries(): Promise<[string, unknown][]>
  get(key: string): Promise<unknown>
  set(key: string, value: unknown): Promise<void>
  remove(key: string): Promise<void>
  /** Reads and writes in one step that no other thread can come between. */
  update(key: string, change: (old: unknown) => unknown): Promise<void>
}

export const openKeyValues = (name: string): KeyValues =>
  'indexedDB' in globalThis ? originValues(name) : memoryValues()

function originValues(name: string): KeyValues {
  const store = createStore(name, 'values')
  return {
    entries: () => entries(store),
    get: (key) => get(key, store),
    set: (key, value) => set(key, value, store).catch(refuse),
    remove: (key) => del(key, store),
    update: (key, change) => update(key, change, store).catch(refuse),
  }
}

const refuse = (error: unknown) => {
  throw explainQuota(error)
}

function memoryValues(): KeyValues {
  const values = new Map<string, unknown>()
  return {
    entries: async () => [...values],
    get: async (key) => values.get(key),
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
    update: async (key, change) => void values.set(key, change(values.get(key))),
  }
}
