import { openKeyValues } from './key-values.ts'

export type Preference = string | number | boolean

const prefix = 'prod_'
const stored = openKeyValues('preferences')
const values = new Map<string, unknown>()

/** Settings of this installation. `open` first; from then on they are read at once. */
export const preferences = {
  async open() {
    for (const [key, value] of await stored.entries()) values.set(key, value)
  },

  text: (key: string) => read(key, 'string') as string | undefined,
  number: (key: string) => read(key, 'number') as number | undefined,
  flag: (key: string) => read(key, 'boolean') as boolean | undefined,

  /** Readable at once; the promise ends when it is stored. */
  set(key: string, value: Preference) {
    values.set(prefix + key, value)
    return stored.set(prefix + key, value)
  },

  remove(key: string) {
    values.delete(prefix + key)
    return stored.remove(prefix + key)
  },

  clear() {
    return this.removeEnding('')
  },

  /** The names of one user's own end with his number. */
  async removeEnding(end: string) {
    const keys = [...values.keys()].filter((key) => key.endsWith(end))
    for (const key of keys) values.delete(key)
    await Promise.all(keys.map((key) => stored.remove(key)))
  },
}

function read(key: string, type: string) {
  const value = values.get(prefix + key)
  return typeof value === type ? value : undefined
}
