import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import { catalogue } from './catalogue.ts'
import { toEntry, type Entry } from './entry.ts'

const file = new URL('../../public/assets/apps_list.json', import.meta.url)

export const readEntries = (): Entry[] =>
  existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).apps : []

/** Phones take over only what is newer than theirs, so whatever changed gets the new time. */
export function renew(known: readonly Entry[], time: string): Entry[] {
  const dated = new Map(known.map((entry) => [entry.id, entry]))
  return catalogue.map(toEntry).map((entry) => {
    const unchanged = { ...entry, updated_at: dated.get(entry.id)?.updated_at ?? time }
    return isDeepStrictEqual(dated.get(entry.id), unchanged) ? unchanged : { ...entry, updated_at: time }
  })
}

/** One entry a line, so that a change shows as what it is. */
export function writeEntries(entries: readonly Entry[]) {
  writeFileSync(file, `{"apps": [\n${entries.map((entry) => JSON.stringify(entry)).join(',\n')}\n]}\n`)
}
