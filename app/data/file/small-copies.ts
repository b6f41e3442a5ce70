import { debugLog } from '#app/base/log.ts'
import { files, folders } from '#app/platform/files.ts'
import { images } from '#app/platform/images.ts'
import { paramOf, readReference, toNimbraLocalFile, toSmallAddress } from './file-reference.ts'

/**
 * The picture, fitted into a square of so many pixels. The copy is kept: lists show it at once, and the pictures of
 * others can be seen offline. Nothing when the picture can't be had now.
 */
export async function smallCopy(reference: string, pixels: number): Promise<Blob | undefined> {
  const path = pathOf(reference, pixels)
  if (files.has(path)) return files.read(path)
  try {
    const small = (await fromPhone(reference, pixels)) ?? (await fromServer(reference, pixels))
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

/** Nothing when the picture isn't here, or when the browser can't read it: few know HEIC. */
async function fromPhone(reference: string, pixels: number) {
  const path = toNimbraLocalFile(reference)
  const file = path && (await files.read(path))
  return file ? fit(file, pixels).catch(() => undefined) : undefined
}

/** The server sends the whole picture when it can't make it smaller. */
async function fromServer(reference: string, pixels: number) {
  const reply = await fetch(toSmallAddress(reference, pixels))
  if (!reply.ok) throw new Error(`The server answered ${reply.status}`)
  const picture = await reply.blob()
  const { width, height } = await images.size(picture)
  return Math.max(width, height) > pixels ? fit(picture, pixels) : picture
}

/** A moving picture would stand still in a copy. */
const fit = async (picture: Blob, pixels: number) =>
  picture.type === 'image/gif' ? picture : images.fit(picture, { width: pixels, height: pixels, type: 'image/webp' })
