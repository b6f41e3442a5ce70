import { eventBus } from '#app/base/events.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { waitingFiles } from '#app/data/file/waiting-files.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { UploadProgress } from '#app/link/compute/upload-progress.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'

/** `later`: the server can't be reached just now. */
type Sent = 'sent' | 'later' | 'refused'

/** Sends the files that the record shows, one after another; those of a private one stay here. */
export async function uploadAttachments(record: DbMenstruation): Promise<Sent> {
  if (record.isPrivate) return 'sent'
  const waiting = record.isVoiceRecord() ? await waitingFiles(record.voiceRecordContext.getAttachments()) : []
  try {
    for (const [index, info] of waiting.entries()) {
      const sent = await upload(
        info,
        (progress) => (record.uploadProgress = (index + progress) / waiting.length),
      )
      if (sent !== 'sent') return sent
    }
    return 'sent'
  } finally {
    record.uploadProgress = undefined
  }
}

async function upload(info: DbFileInfo, hear: (progress: number) => void): Promise<Sent> {
  hear(0)
  const cancel = eventBus.on(UploadProgress, ({ uuid, progress }) => uuid === info.uuid && hear(progress))
  // When the server has refused a file before, the record goes without it: better than never.
  const wasRefused = info.isUploadError
  const isSent = await uploadNow(info).finally(cancel)
  if (isSent || wasRefused) return 'sent'
  return info.isUploadError ? 'refused' : 'later'
}
