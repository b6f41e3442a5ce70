import { debugLog } from '#app/base/log.ts'
import { download } from '#app/platform/download.ts'
import { files } from '#app/platform/files.ts'

export interface FontSource {
  address: string
  /** Where it is kept. */
  path: string
  /** How long one waits for it, in milliseconds. */
  patience?: number
}

/** It is too large to be installed with the app, and comes when that runs. */
export const appFont: FontSource = {
  address: '/assets/fonts/NotoSansSC-Regular.ttf',
  path: 'assets/fonts/NotoSansSC-Regular.ttf',
}

/** Only a whole font is kept, and answered. */
export async function fetchFont({ address, path, patience }: FontSource) {
  const font = await download(address, { signal: patience ? AbortSignal.timeout(patience) : undefined })
  await checkFont(font)
  await files.write(path, font).catch((error) => debugLog('A font was not kept', { error, tag: 'pdf' }))
  return font
}

const versions = [0x00010000, 0x4f54544f, 0x74727565]

/** What came may have ended early, or be some other page: the font's table of contents tells. */
async function checkFont(file: Blob) {
  const head = new DataView(await file.slice(0, 4096).arrayBuffer())
  const isFont = head.byteLength > 12 && versions.includes(head.getUint32(0))
  const endOf = (table: number) => head.getUint32(20 + 16 * table) + head.getUint32(24 + 16 * table)
  const ends = Array.from({ length: isFont ? head.getUint16(4) : 0 }, (_, table) => endOf(table))
  if (!isFont || Math.max(...ends) > file.size) throw new Error('A font came incomplete, or something else in its place')
}
