import { images } from './images.ts'

/** Reads QR codes and bar codes. Show `preview` in a video element, and close the camera with the page. */
export class CodeCamera {
  readonly preview: MediaStream

  constructor(preview: MediaStream) {
    this.preview = preview
  }

  /** The texts of the codes that the video shows at this moment. */
  async read(video: HTMLVideoElement) {
    if (video.readyState < video.HAVE_CURRENT_DATA) return []
    const picture = await pictureOf(video)
    return picture ? images.codes(picture) : []
  }

  close() {
    for (const track of this.preview.getTracks()) track.stop()
  }
}

/** Nothing where the browser has given the picture away already; the next one comes soon. */
async function pictureOf(video: HTMLVideoElement) {
  try {
    return await createImageBitmap(video)
  } catch (error) {
    if ((error as Error).name !== 'InvalidStateError') throw error
    return undefined
  }
}

export const codeCamera = {
  async open() {
    const video = { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }
    return new CodeCamera(await navigator.mediaDevices.getUserMedia({ video }))
  },
}
