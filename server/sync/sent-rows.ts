import type { SyncBatch } from '#protocol/names.ts'
import { isSyncTable, type SyncTable } from '#protocol/synced-tables.ts'
import { listedCharacters, rowCharacters, rowColumns, rowDepth, rowsAtOnce, talkCharacters } from '../limits.ts'

/**
 * A row that a phone sends, as a text: all values of many rows, handed from one thread to another, would take as long as
 * reading them did.
 */
export interface SentRow {
  table: SyncTable
  json: string
  /** Why it isn't stored. */
  error?: string
}

/** Takes an upload apart; nothing when it is none. Of too many rows it gives one more than is allowed. */
export function readSentRows(data: string): SentRow[] | undefined {
  const batches = JSON.parse(data) as SyncBatch[]
  if (!Array.isArray(batches) || !batches.every(isBatch)) return undefined
  const rows: SentRow[] = []
  for (const { table, data } of batches)
    for (const row of data ?? []) if (rows.length <= rowsAtOnce) rows.push(toText(table as SyncTable, Object(row)))
  return rows
}

const isBatch = (batch: SyncBatch) => isSyncTable(Object(batch).table) && Array.isArray(batch.data ?? [])

function toText(table: SyncTable, row: Record<string, unknown>): SentRow {
  if (!isTooLong(table, row)) return { table, json: JSON.stringify(row) }
  return { table, json: JSON.stringify({ local_id: Number(row.local_id) }), error: '内容过长' }
}

/** For what is read many at a time. */
const mostCharacters: Record<string, number> = {
  DbAppsCalendar: listedCharacters,
  DbCalendarUserIndex: listedCharacters,
  DbTags: listedCharacters,
  DbChatSession: talkCharacters,
  DbChatLogs: listedCharacters,
}

export const isTooLong = (kind: string, row: Record<string, unknown>) =>
  Object.keys(row).length > rowColumns ||
  isDeeper(row, rowDepth) ||
  JSON.stringify(row).length > (mostCharacters[kind] ?? rowCharacters)

const isDeeper = (value: unknown, most: number): boolean =>
  typeof value === 'object' && value !== null && (!most || Object.values(value).some((it) => isDeeper(it, most - 1)))
