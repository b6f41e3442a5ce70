import { durationOf, happens } from '../media-duration.ts'

/** The first picture of a film, its size and its length in milliseconds. It needs a page, not a worker. */
export async function filmStill(film: Blob) {
  const src = URL.createObjectURL(film)
  const video = Object.assign(document.createElement('video'), { muted: true, preload: 'auto', src })
  try {
    if (!(await happens(video, 'loadeddata'))) throw new Error(video.error?.message)
    const { videoWidth: width, videoHeight: height } = video
    return { still: await draw(video, width, height), width, height, duration: durationOf(video) }
  } finally {
    URL.revokeObjectURL(src)
  }
}

function draw(video: HTMLVideoElement, width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  return canvas.convertToBlob({ type: 'image/jpeg' })
}
