export interface Box {
  width: number
  height: number
}

export interface Picture extends Box {
  /** "image/jpeg" unless told otherwise. */
  type?: string
  quality?: number
}

/** A turned frame on an upright picture, in its own pixels: what lies in it becomes a picture. */
export interface Cut extends Box {
  /** The picture's point in the middle of the frame. */
  x: number
  y: number
  /** By how many degrees the picture is turned, clockwise. */
  angle: number
}

/** The size as it is seen: turned as the camera was held. */
export async function measure(image: ImageBitmapSource): Promise<Box> {
  const { width, height } = await createImageBitmap(image).catch((error) => openUnread(image, error))
  return { width, height }
}

/** Fits the whole image into the box, never enlarged, and encodes it anew. */
export async function fit(image: ImageBitmapSource, { width, height, type = 'image/jpeg', quality = 0.85 }: Picture) {
  const bitmap = await decode(image)
  const scale = Math.min(width / bitmap.width, height / bitmap.height, 1)
  const canvas = new OffscreenCanvas(atLeastOne(bitmap.width * scale), atLeastOne(bitmap.height * scale))
  const brush = canvas.getContext('2d')!
  brush.imageSmoothingQuality = 'high'
  brush.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return canvas.convertToBlob({ type, quality })
}

/** Upright, however the camera was held. */
export const decode = (image: ImageBitmapSource) =>
  createImageBitmap(image).catch(async (error) => {
    const { read } = await openUnread(image, error)
    return createImageBitmap(await read())
  })

export const atLeastOne = (length: number) => Math.max(1, Math.round(length))

/** Few browsers read HEIC: the others load a decoder once they meet it. */
async function openUnread(image: ImageBitmapSource, error: unknown) {
  if (!(image instanceof Blob) || !(await isHeic(image))) throw error
  const { openHeic } = await import('./heic.ts')
  return openHeic(image)
}

const isHeic = async (file: Blob) => /^ftyp(hei|hev|mif1|msf1)/.test(await file.slice(4, 12).text())
