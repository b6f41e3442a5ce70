import { debugLog } from '#app/base/log.ts'
import { add, now, type WallTime } from '#app/base/time.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { addPhotos } from '#app/data/menstruation/record-photos.ts'
import { saveAll } from '#app/store/row.ts'
import { sendPhoto } from './send-photo.ts'

/** The photo goes up before the record that shows it. If the app ends first, both go up by themselves after this time. */
const headStart = { minutes: 2 }

/** Ends as soon as the record holds the photo. */
export async function addPhoto(record: DbMenstruation, photo: DbFileInfo) {
  const syncAt = add(now(), headStart)
  if (!photo.isSync) Object.assign(photo, { isPermanentSync: false, syncAt })
  addPhotos(record, [photo.getNetworkUri()])
  record.syncAt = syncAt
  await saveAll(photo.isSync ? [record] : [photo, record])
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
