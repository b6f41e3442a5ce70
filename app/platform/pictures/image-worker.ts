import { answerWith } from '../asked-worker.ts'
import { fit, measure, type Cut, type Picture } from './image-work.ts'

/** What is asked of an image: its codes, a part of it, a copy that fits, or else its size. */
export interface ImageRequest {
  image: Blob | ImageBitmap
  picture?: Picture
  cut?: Cut
  isForCodes?: boolean
}

/** An open photo takes 50 MB and more: only so many are open at the same time. */
const lanes: Promise<unknown>[] = Array(4).fill(undefined)
let asked = 0

answerWith((request: ImageRequest) => {
  const lane = asked++ % lanes.length
  const answering = Promise.allSettled([lanes[lane]]).then(() => answer(request))
  lanes[lane] = answering
  return answering
})

async function answer({ image, picture, cut, isForCodes }: ImageRequest) {
  if (cut) return (await import('./crop.ts')).crop(image as Blob, cut)
  if (!isForCodes) return picture ? fit(image, picture) : measure(image)
  const { codesIn } = await import('./codes-in.ts')
  const bitmap = await createImageBitmap(image)
  try {
    return await codesIn(bitmap)
  } finally {
    bitmap.close()
  }
}
