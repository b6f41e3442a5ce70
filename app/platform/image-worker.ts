import { fit, measure, type Picture } from './image-work.ts'

export interface ImageRequest {
  id: number
  image: Blob
  /** Without one the image is only measured. */
  picture?: Picture
}

addEventListener('message', async ({ data }: MessageEvent<ImageRequest>) => {
  const { id, image, picture } = data
  try {
    postMessage({ id, result: await (picture ? fit(image, picture) : measure(image)) })
  } catch (error) {
    postMessage({ id, error })
  }
})
