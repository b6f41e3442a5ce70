import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'

/** What was being written on a record's page when that was left. */
export interface Draft {
  /** Missing when the record itself wasn't being changed. */
  edit?: { say: string; themes: string[] }
  /** A follow-up note that wasn't sent. */
  note?: string
}

const key = 'recordDrafts'

/** By the uuids of their records. */
const readAll = () => cacheNow<Record<number, Draft>>(key) ?? {}

export const readDraft = ({ uuid }: DbMenstruation): Draft => readAll()[uuid] ?? {}

export async function keepDraft({ uuid }: DbMenstruation, draft: Draft) {
  const { [uuid]: known, ...others } = readAll()
  if (draft.edit || draft.note) await cacheSet(key, { ...others, [uuid]: draft })
  else if (known) await cacheSet(key, others)
}
