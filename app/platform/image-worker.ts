import { fit, measure, type Picture } from './image-work.ts'

/** What is asked of an image: its codes, a copy that fits, or else its size. */
export interface ImageRequest {
  id: number
  image: Blob | ImageBitmap
  picture?: Picture
  isForCodes?: boolean
}

addEventListener('message', async ({ data }: MessageEvent<ImageRequest>) => {
  const { id } = data
  try {
    postMessage({ id, result: await answer(data) })
  } catch (error) {
    postMessage({ id, error })
  }
})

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
