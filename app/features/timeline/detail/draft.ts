import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { cacheDel, cacheNow, cacheSet } from '#app/store/db-cache.ts'

/** What was being written on a record's page when that was left. */
export interface Draft {
  /** Missing when the record itself wasn't being changed. */
  edit?: { say: string; themes: string[] }
  /** A follow-up note that wasn't sent. */
  note?: string
}

const keyOf = ({ uuid }: DbMenstruation) => `draft_${uuid}`

export const readDraft = (record: DbMenstruation) => cacheNow<Draft>(keyOf(record)) ?? {}

export async function keepDraft(record: DbMenstruation, draft: Draft) {
  const key = keyOf(record)
  if (draft.edit || draft.note) await cacheSet(key, draft)
  else if (cacheNow(key)) await cacheDel(key)
}
