import type { Box, Picture } from './image-work.ts'
import type { ImageRequest } from './image-worker.ts'

type Waiting = PromiseWithResolvers<Box & Blob & string[]>

let worker: Worker | undefined
let lastId = 0
const waiting = new Map<number, Waiting>()

/** Pictures are decoded and encoded in a thread of their own. A file that is no picture fails. */
export const images = {
  size: (image: Blob): Promise<Box> => ask({ image }),
  /** A copy that fits into the box, as JPEG unless told otherwise. */
  fit: (image: Blob, picture: Picture): Promise<Blob> => ask({ image, picture }),
  /** The texts of its QR codes and bar codes. A bitmap is used up. */
  codes: (image: Blob | ImageBitmap): Promise<string[]> => ask({ image, isForCodes: true }),
}

function ask(request: Omit<ImageRequest, 'id'>) {
  const id = ++lastId
  const answer: Waiting = Promise.withResolvers()
  waiting.set(id, answer)
  worker ??= start()
  const { image } = request
  worker.postMessage({ id, ...request }, image instanceof ImageBitmap ? [image] : [])
  return answer.promise
}

function start() {
  const thread = new Worker(new URL('./image-worker.ts', import.meta.url), { type: 'module', name: 'images' })
  thread.onmessage = ({ data: { id, result, error } }) => {
    const answer = waiting.get(id)!
    waiting.delete(id)
    if (error) answer.reject(error)
    else answer.resolve(result)
  }
  thread.onerror = ({ message }) => fail(new Error(message))
  return thread
}

function fail(error: Error) {
  worker?.terminate()
  worker = undefined
  for (const answer of waiting.values()) answer.reject(error)
  waiting.clear()
}
