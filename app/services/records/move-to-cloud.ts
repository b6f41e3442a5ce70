import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { releaseRecord } from '#app/data/record/private-entries.ts'

/** A private record and its files leave the phone; then the assistant reads it. */
export async function moveToCloud(record: DbMenstruation) {
  await releaseRecord(record.localId, { silent: true })
  await record.retryRequestGpt()
}
