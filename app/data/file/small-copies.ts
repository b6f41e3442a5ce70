import { debugLog } from '#app/base/log.ts'
import { files, folders } from '#app/platform/files.ts'
import { images } from '#app/platform/images.ts'
import { paramOf, readReference, toNetworkAddress, toNimbraLocalFile } from './file-reference.ts'

/**
 * The picture, fitted into a square of so many pixels. The copy is kept: lists show it at once, and the pictures of
 * others can be seen offline. Nothing when the picture can't be had now.
 */
export async function smallCopy(reference: string, pixels: number): Promise<Blob | undefined> {
  const path = pathOf(reference, pixels)
  if (files.has(path)) return files.read(path)
  try {
    const small = await images.fit(await originalOf(reference), { width: pixels, height: pixels, type: 'image/webp' })
    await files.write(path, small)
    return small
  } catch (error) {
    debugLog('There is no small copy of a picture', { error, tag: 'pictures' })
    return undefined
  }
}

/** An edited picture has another size, and so another copy. */
function pathOf(reference: string, pixels: number) {
  const { userId, uniqueNumber } = readReference(reference)!
  const size = Number(paramOf(reference, 'file_size')) || 0
  return `${folders.cacheThumbnail}/${userId}-${uniqueNumber}-${size}-${pixels}`
}

async function originalOf(reference: string): Promise<Blob> {
  const path = toNimbraLocalFile(reference)
  const file = path && (await files.read(path))
  if (file) return file
  const reply = await fetch(toNetworkAddress(reference))
  if (!reply.ok) throw new Error(`The server answered ${reply.status}`)
  return reply.blob()
}
