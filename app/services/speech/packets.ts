import { StorageMode } from '#app/data/record/storage-mode.ts'
import { join, toUtf8, type Bytes } from '#protocol/bytes.ts'

/** In a private mode the server keeps no recording, nor one that is only to pass. */
export const startPacket = (storageMode: StorageMode, isPassing: boolean) =>
  toUtf8(
    JSON.stringify({
      sourceType: 'record',
      ...(storageMode === StorageMode.smart && { storageMode }),
      ...(isPassing && { isPassing }),
    }),
  )

/** Begins one that was said before, in private: the server has time for it. */
export const earlierPacket = () =>
  toUtf8(JSON.stringify({ sourceType: 'record', storageMode: StorageMode.smart, isEarlier: true }))

/** The length of a header, the header, and the audio as it was recorded. */
export function audioPacket(channelKey: string, audio: Uint8Array = new Uint8Array()): Bytes {
  const header = toUtf8(JSON.stringify({ version: 1, channel_key: channelKey, timestamp: 0, extra: null }))
  const length = new DataView(new ArrayBuffer(4))
  length.setUint32(0, header.length)
  return join([new Uint8Array(length.buffer), header, audio])
}
