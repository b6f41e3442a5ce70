import { debugLog } from '#app/base/log.ts'
import { add, now, type WallTime } from '#app/base/time.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { addPhotos } from '#app/data/menstruation/record-photos.ts'
import { saveAll } from '#app/store/row.ts'
import { sendPhoto } from './send-photo.ts'

/** If the app ends before all is sent, the photo goes up by itself after this time, and then the record that shows it. */
const waits = { photo: { minutes: 1 }, record: { minutes: 2 } }

/** Ends as soon as the record holds the photo. */
export async function addPhoto(record: DbMenstruation, photo: DbFileInfo) {
  const syncAt = add(now(), waits.record)
  if (!photo.isSync) Object.assign(photo, { isPermanentSync: false, syncAt: add(now(), waits.photo) })
  addPhotos(record, [photo.getNetworkUri()])
  record.syncAt = syncAt
  await saveAll(photo.isSync ? [record] : [photo, record], { yields: true })
  void sendPhoto(photo).then(() => release(record, syncAt))
}

/** Unless it waits for something else by now, such as the next photo. */
async function release(record: DbMenstruation, syncAt: WallTime) {
  if (record.syncAt !== syncAt) return
  record.syncAt = undefined
  try {
    await record.save({ isSync: false, only: ['syncAt'] })
  } catch (error) {
    debugLog('A record goes up later than it could', { error, tag: 'photos' })
  }
}
