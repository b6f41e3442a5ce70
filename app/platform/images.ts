import { AskedWorker } from './asked-worker.ts'
import { happens } from './media-duration.ts'
import type { Box, Cut, Picture } from './pictures/image-work.ts'
import type { ImageRequest } from './pictures/image-worker.ts'

const worker = new AskedWorker<ImageRequest>(
  () => new Worker(new URL('./pictures/image-worker.ts', import.meta.url), { type: 'module', name: 'images' }),
)

/** Pictures are decoded and encoded in a thread of their own. A file that is no picture fails. */
export const images = {
  size: (image: Blob) => worker.ask<Box>({ image }),
  /** A copy that fits into the box, as JPEG unless told otherwise. */
  fit: (image: Blob, picture: Picture) => worker.ask<Blob>({ image, picture }),
  /** A part of it, turned and not made smaller, as JPEG. A moving picture goes on moving, as GIF. */
  crop: (image: Blob, cut: Cut) => worker.ask<Blob>({ image, cut }),
  /** The texts of its QR codes and bar codes. A bitmap is used up. */
  codes: (image: Blob | ImageBitmap) => worker.ask<string[]>({ image, isForCodes: true }, image instanceof ImageBitmap ? [image] : []),
}

/** Whether a page can show the file, if only the half that there is of it. */
export async function isShowable(file: Blob) {
  const src = URL.createObjectURL(file)
  const isShown = await happens(Object.assign(new Image(), { src }), 'load')
  URL.revokeObjectURL(src)
  return isShown
}
