import { answerWith } from './asked-worker.ts'
import { fit, measure, type Picture } from './image-work.ts'

/** What is asked of an image: its codes, a copy that fits, or else its size. */
export interface ImageRequest {
  image: Blob | ImageBitmap
  picture?: Picture
  isForCodes?: boolean
}

answerWith(answer)

async function answer({ image, picture, isForCodes }: ImageRequest) {
  if (!isForCodes) return picture ? fit(image, picture) : measure(image)
  const { codesIn } = await import('./codes-in.ts')
  const bitmap = await createImageBitmap(image)
  try {
    return await codesIn(bitmap)
  } finally {
    bitmap.close()
  }
}
