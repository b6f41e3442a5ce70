import type { Author } from '../../server.ts'

const mostRows = 50

export interface LedgerPage {
  last_id?: number
  limit?: number
  /** 0 all, 1 earned, 2 spent. */
  is_income?: number
}

/** The newest first. They are the user's, whichever calendar he looks at them from. */
export function listCoins({ server, userId }: Author, { last_id, limit = mostRows, is_income = 0 }: LedgerPage) {
  const before = last_id || Number.MAX_SAFE_INTEGER
  const rows = server.database.sql.all`SELECT * FROM coin_records
    WHERE user_id = ${userId} AND id < ${before} AND ${is_income} IN (0, 2 - is_income)
    ORDER BY id DESC LIMIT ${Math.min(limit, mostRows)}`
  return {
    records: rows.map((row) => ({
      ...row,
      calendar_id: 0,
      calendar_uuid: 0,
      is_income: !!row.is_income,
      updated_at: row.created_at,
      remark: '',
      attribute: '',
      deleted: null,
    })),
  }
}
