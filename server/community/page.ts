import { limits } from '#protocol/names.ts'

/** Which part of a list is asked for. */
export interface Page {
  op?: 'pull_up' | 'pull_down'
  /** The last row that the phone has. */
  last_id?: number
}

export const pageRows = limits.communityRows

/** Rows with lower ids are older, and follow. */
export const startOf = ({ op, last_id }: Page) => (op === 'pull_down' && last_id ? last_id : Number.MAX_SAFE_INTEGER)
