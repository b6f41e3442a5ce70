import { getUserId } from '#app/base/login.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { releaseRecord } from '#app/data/record/private-entries.ts'
import { notices } from '#app/link/notices.ts'

/** A private record and its files leave the phone; then the assistant reads it. Others who use the phone can't decide that. */
export async function moveToCloud(record: DbMenstruation) {
  const { isPrivate, remoteId, userId } = record
  if (isPrivate && !remoteId && userId && userId !== getUserId()) return notices().snackbar('提示', '只有作者本人可以同步这条记录')
  await releaseRecord(record.localId, { silent: true })
  await record.retryRequestGpt()
}
