import { letGo } from '#app/data/file/calendar-files.ts'
import { waitingFiles } from '#app/data/file/waiting-files.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { saveAll } from '#app/store/row.ts'

/** A private record and its files leave the phone; then the assistant reads it. */
export async function moveToCloud(record: DbMenstruation) {
  const files = record.isVoiceRecord() ? await waitingFiles(record.voiceRecordContext.getAttachments()) : []
  files.forEach(letGo)
  // As an edit it would take on its calendar's mode again, which may be to stay on this phone.
  Object.assign(record, { storageMode: StorageMode.cloud, isSync: false })
  await saveAll([...files, record], { isSync: false, silent: true })
  await record.retryRequestGpt()
}
