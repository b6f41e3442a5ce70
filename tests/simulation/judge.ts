import { isDeepStrictEqual } from 'node:util'
import type { Version } from './code/contents.ts'
import type { Phone, Saved } from './phone.ts'

/** Finds what went wrong: rows that differ between phones, and words that are gone. */
export async function judge(phones: Phone[], saved: Saved[]): Promise<string[]> {
  const faults: string[] = []
  for (const [table, versions] of Object.entries(Object.groupBy(saved, ({ table }) => table))) {
    const views = await Promise.all(phones.map(async ({ name, page }) => ({ name, rows: await page!.show(table) })))
    for (const [uuid, history] of Map.groupBy(versions!, ({ uuid }) => uuid)) {
      const seen = views.map(({ name, rows }) => ({ name, row: rows.find((row) => row.uuid === uuid) }))
      const fault = judgeRow(seen, history)
      if (fault) faults.push([`${table} ${uuid}: ${fault}`, ...history.map(tell), ...seen.map(tellSeen)].join('\n  '))
    }
  }
  return faults
}

interface Seen {
  name: string
  row?: Version
}

function judgeRow(seen: Seen[], history: Saved[]) {
  const isPrivate = history.some(({ word }) => word.startsWith('secret'))
  const phones = isPrivate ? seen.filter(({ name }) => name === history[0]!.phone) : seen
  if (isPrivate && seen.some((other) => !phones.includes(other) && other.row)) return 'others see a private row'
  const [first, ...others] = phones.map(({ row }) => row)
  if (!first || !others.every((row) => isDeepStrictEqual(row?.shared, first.shared))) return 'the phones disagree'
  const isStanding = lastOf(history).some(({ word, isDelete }) => word === first.word && isDelete === first.isDelete)
  return isStanding ? undefined : 'the last version is lost'
}

/** A phone dates an edit after the version it was made from, so the latest time is the last word; some are equal. */
function lastOf(history: Saved[]) {
  const latest = history.map(({ updatedAt }) => updatedAt).sort().at(-1)
  return history.filter(({ updatedAt }) => updatedAt === latest)
}

const tell = ({ phone, updatedAt, word, isDelete }: Saved) => `${phone} saved ${updatedAt} ${word}${isDelete ? ' (deleted)' : ''}`

const tellSeen = ({ name, row }: Seen) => `${name} shows ${row ? JSON.stringify(row.shared) : 'nothing'}`
