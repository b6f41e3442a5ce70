import { openStorePort } from '#app/store/open.ts'
import { saveAll } from '#app/store/row.ts'
import { Diary } from '../diary.ts'

/** Writes rows in portions, as the sync does. */
self.onmessage = async ({ data }: MessageEvent<{ port: MessagePort; count: number; portion: number }>) => {
  await openStorePort(data.port, 'sync')
  for (let uuid = 0; uuid < data.count; uuid += data.portion) {
    const portion = Array.from({ length: data.portion }, (_, index) => Diary.example(uuid + index))
    await saveAll(portion)
  }
  self.postMessage('done')
}
