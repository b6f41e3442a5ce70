import { debugLog } from '#app/base/log.ts'
import { add, now, type WallTime } from '#app/base/time.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { filesOnTheWay } from '#app/data/file/waiting-files.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { addPhotos } from '#app/data/menstruation/record-photos.ts'
import { saveAll } from '#app/store/row.ts'
import { saveEdit } from '../detail/save-edit.ts'
import { sendPhoto } from './send-photo.ts'

/** If the app ends before all is sent, the photo goes up by itself after this time, and then the record that shows it. */
const waits = { photo: { minutes: 1 }, record: { minutes: 2 } }

/** Answers as soon as the record holds the photo, or can't take it; then the user knows. */
export async function addPhoto(record: DbMenstruation, photo: DbFileInfo) {
  const syncAt = add(now(), waits.record)
  if (!photo.isSync) Object.assign(photo, { isPermanentSync: false, syncAt: add(now(), waits.photo) })
  const edit = () => {
    addPhotos(record, [photo.getNetworkUri()])
    record.syncAt = syncAt
  }
  const isStored = await saveEdit(record, edit, () => saveAll(photo.isSync ? [record] : [photo, record], { yields: true }))
  if (isStored) void sendPhoto(photo).then(() => release(record, syncAt))
  return isStored
}

/** Unless it waits for something else by now. Words wait no longer for a photo than was said, the photo's own change does. */
async function release(record: DbMenstruation, syncAt: WallTime) {
  try {
    const isWaiting = !record.isYielding && (await filesOnTheWay(record.voiceRecordContext.images)).length > 0
    if (isWaiting || record.syncAt !== syncAt) return
    record.syncAt = undefined
    await record.save({ isSync: false, only: ['syncAt'] })
  } catch (error) {
    debugLog('A record goes up later than it could', { error, tag: 'photos' })
  }
}
