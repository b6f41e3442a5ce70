/** The first picture of a film, with its size and its length in seconds. It needs a page, not a worker. */
export async function filmStill(film: Blob) {
  const video = Object.assign(document.createElement('video'), { muted: true, preload: 'auto' })
  video.src = URL.createObjectURL(film)
  try {
    await loaded(video)
    const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight)
    canvas.getContext('2d')!.drawImage(video, 0, 0)
    const { width, height } = canvas
    return { still: await canvas.convertToBlob({ type: 'image/jpeg' }), width, height, duration: video.duration }
  } finally {
    URL.revokeObjectURL(video.src)
  }
}

const loaded = (video: HTMLVideoElement) =>
  new Promise<unknown>((done, fail) => {
    video.onloadeddata = done
    video.onerror = () => fail(new Error(video.error?.message))
  })
