/*
 * Opens a store over the port it is sent, saves example diaries portion by portion, and then
 * reports that it is done.
 */
import { openStorePort } from '#app/store/open.ts'
import { saveAll } from '#app/store/row.ts'
import { Diary } from '../diary.ts'

interface Portions {
  port: MessagePort
  first: number
  count: number
  portion: number
}

/** Writes rows in portions, as the sync does. */
self.onmessage = async ({ data }: MessageEvent<Portions>) => {
  await openStorePort(data.port, 'sync')
  // Portions are always whole: a count of 25 in portions of 10 writes 30 rows.
  for (let uuid = data.first; uuid < data.first + data.count; uuid += data.portion) {
    const portion = Array.from({ length: data.portion }, (_, index) => Diary.example(uuid + index))
    await saveAll(portion)
  }
  self.postMessage('done')
}
