import { unzipSync } from 'fflate'
import { debugLog } from '#app/base/log.ts'
import { isSyncTable, syncTables } from '#protocol/synced-tables.ts'
import { readEntry } from '#protocol/package.ts'
import { announceSynced } from './announce.ts'
import { mergeBatch } from './merge-batch.ts'
import { positionOf } from './positions.ts'

const longestDownload = 600_000

/** Stores all of a user's data from the package at this address; fails if any of it was damaged. */
export async function importPackage(url: string) {
  const zip = await downloadPackage(url)
  const whole = new Map<string, number>()
  const broken = new Set<string>()
  for (const name of entriesOf(zip)) {
    const entry = unzipSync(zip, { filter: (file) => file.name === name })[name]!
    await importEntry(entry, whole, broken)
  }
  for (const [table, lastId] of whole)
    if (!broken.has(table)) await mergeBatch({ table, data: [] }, { position: positionOf(table, lastId), silent: true })
  if (broken.size) throw new Error('数据包已损坏')
}

async function downloadPackage(url: string) {
  if (!url) throw new Error('下载数据包失败: 数据URL不能为空')
  const reply = await fetch(url, { credentials: 'omit', signal: AbortSignal.timeout(longestDownload) })
  if (reply.status !== 200) throw new Error(`下载数据包失败: 下载失败: HTTP ${reply.status}`)
  const zip = new Uint8Array(await reply.arrayBuffer())
  if (!zip.length) throw new Error('下载数据包失败: 文件下载或写入失败')
  return zip
}

/** Folders and empty files hold nothing. */
function entriesOf(zip: Uint8Array) {
  const names: string[] = []
  const note = ({ name, originalSize }: { name: string; originalSize: number }) => {
    if (originalSize) names.push(name)
    return false
  }
  unzipSync(zip, { filter: note })
  return names
}

/** The changes of a table go on behind its first batch's position; not if a part of the table is missing. */
async function importEntry(entry: Uint8Array, whole: Map<string, number>, broken: Set<string>) {
  const seen = new Set<string>()
  try {
    for await (const batch of readEntry([entry])) {
      const { table, last_id: lastId } = batch
      if (!isSyncTable(table)) continue
      seen.add(table)
      if (lastId && !whole.has(table)) whole.set(table, lastId)
      const localIds = await mergeBatch(batch, { silent: true })
      if (localIds.length) announceSynced(table, localIds)
    }
  } catch (error) {
    debugLog('A part of the data package is damaged', { error, tag: 'sync' })
    for (const table of seen.size ? seen : syncTables) broken.add(table)
  }
}
