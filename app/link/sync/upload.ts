/*
 * Sends local rows to the server and writes its answers back. Both entry points repeat the same
 * round until it reports nothing more: select rows for each table, note their versions as sent,
 * post all tables in one request, then settle the replies table by table. They differ in how rows
 * are selected, and the upload of due rows ends by resolving refusals.
 */
import { isJsonMap, toInteger, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { limits, type SyncBatch } from '#protocol/names.ts'
import { syncTables, type SyncTable } from '#protocol/synced-tables.ts'
import { UserProvider } from '../http/user-provider.ts'
import { announceSynced } from './announce.ts'
import { dueRows, hasDue, refusedRows, type SentRow } from './due-rows.ts'
import { ofLoginUser } from './own-rows.ts'
import { readRow } from './read-rows.ts'
import { bringBackCalendar, nameIsTaken, noMember, notYours, resolveRefusals } from './refusals.ts'
import { noteSent, settleRows, type Answered } from './settle-rows.ts'
import { tellRefused } from './sync-fault.ts'

/** Sends the rows that wait, the oldest of each table first. */
export async function uploadDue() {
  while (await upload(dueRows));
  await resolveRefusals()
}

/** Tries again what the server refused, each row once. */
export async function uploadRefused() {
  const tried = new Map<SyncTable, number>()
  const next: typeof dueRows = async (table, own) => {
    const rows = await refusedRows(table, own, tried.get(table))
    // Rows 3 and 7 move the mark to 7, which the next round passes on as its starting point. An
    // empty selection keeps the old mark. This relies on the last row having the highest localId.
    tried.set(table, rows.at(-1)?.localId ?? tried.get(table) ?? 0)
    return rows
  }
  while (await upload(next));
}

/**
 * Answers whether more rows may be waiting: one request didn't take them all, they waited for a new calendar, or they
 * were joined with what others had written.
 */
async function upload(select: typeof dueRows) {
  const sent = new Map<SyncTable, SentRow[]>()
  const own = await ofLoginUser()
  for (const table of syncTables) {
    const rows = await select(table, own)
    if (rows.length) sent.set(table, rows)
  }
  if (!sent.size) return false
  // Noted before the request goes out, so the record stands even when no reply comes.
  for (const [table, rows] of sent) await noteSent({ table, versions: rows.map(({ version }) => version) }, { silent: true })
  const reply = await UserProvider.instance.syncDb([...sent].map(([table, rows]) => batchOf(table, rows)))
  const items = await reply.shouldBindWithResponse(readBatches)
  let isMore = false
  for (const [table, rows] of sent) {
    const item = items.find((item) => item.table === table)
    const settled = item ? await settleBatch(item, rows) : []
    const hasNewCalendar = table === 'DbAppsCalendar' && settled.length > 0 && rows.some(({ json }) => !json.id)
    // A full batch suggests that more rows wait behind it. Once this is true, hasDue is no longer
    // asked, but the settling above still runs for the remaining tables.
    isMore ||= settled.length === limits.uploadRows || hasNewCalendar || (await hasDue(table, settled))
  }
  return isMore
}

const batchOf = (table: string, rows: SentRow[]) => ({
  table,
  last_id: null,
  upload_files: null,
  data: rows.map(({ json }) => json),
})

export const readBatches = ({ items }: JsonMap) => toModels(items, (json) => json as unknown as SyncBatch)

/** The position that comes along is not kept: it would pass over what others wrote meanwhile. */
async function settleBatch({ table, data, error }: SyncBatch, sent: SentRow[]) {
  const replies = (data ?? []).filter(isJsonMap)
  const rows: Answered[] = []
  const refused: string[] = []
  for (const { localId, sentAt, refusal, json } of sent) {
    // Matched by local_id, not by position. A row without a reply is left out of what gets
    // settled.
    const reply = replies.find((json) => toInteger(json.local_id) === localId)
    const answer = reply && (await readAnswer(table, reply, error))
    if (answer) rows.push({ localId, sentAt, ...answer })
    const isWelcomeSoon = answer?.error === noMember && (await bringBackCalendar(toInteger(json.calendar_uuid) ?? 0))
    // The user hears of a refusal only when it is new: one equal to the row's earlier refusal
    // stays quiet, as do the two kinds named here and a calendar just brought back.
    if (answer?.error && !isWelcomeSoon && ![nameIsTaken, notYours, refusal].includes(answer.error)) refused.push(answer.error)
  }
  const localIds = await settleRows({ table, rows })
  if (localIds.length) announceSynced(table, localIds)
  if (refused.length) tellRefused(refused.length, refused[0]!)
  return localIds
}

async function readAnswer(table: string, reply: JsonMap, batchError: string | null): Promise<Partial<Answered>> {
  // An error of the whole batch outranks the row's own and so falls on each of its rows.
  const error = batchError || toText(reply.error)
  if (error) return { error }
  try {
    return { version: await readRow(table, reply), isNews: reply.is_news === true }
  } catch (error) {
    debugLog(`The server's version of a row of ${table} can't be read`, { error, tag: 'sync' })
    // Returned as an error instead of thrown, so that one unreadable row doesn't stop the others
    // from being settled.
    return { error: '服务器上的内容无法读取' }
  }
}
