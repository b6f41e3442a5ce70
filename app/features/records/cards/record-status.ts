/*
 * Derives a record's sync state and offers the matching remedy, each after the user confirms: a
 * new request for a failed record, a move to the cloud for a waiting one.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'

export type RecordStatus = 'failed' | 'waiting'

/** What keeps a record from the cloud, if anything does. */
export function statusOf(record: DbMenstruation): RecordStatus | undefined {
  // Checked first: a record stored elsewhere is waiting, whatever its request says.
  if (record.storageMode !== StorageMode.cloud) return 'waiting'
  // A running request hides an earlier error, so a retry doesn't show as failed.
  if (record.isRequesting) return undefined
  if (record.isError) return 'failed'
  return record.isSync ? undefined : 'waiting'
}

export async function offerRetry(record: DbMenstruation) {
  if (await confirm(`同步失败了, 原因: ${record.failure}`, '', { confirm: '重试' })) await record.retryRequestGpt()
}

export async function offerSync(record: DbMenstruation) {
  if (!(await confirm('当前记录尚未云同步，是否立即同步?', '', { confirm: '立即同步' }))) return
  const { moveToCloud } = await import('#app/services/records/move-to-cloud.ts')
  await moveToCloud(record)
}
