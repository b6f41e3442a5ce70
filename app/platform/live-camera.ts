import { images } from './images.ts'

export type FlashMode = 'off' | 'auto' | 'always'

const lights = { off: 'off', auto: 'auto', always: 'flash' } as const

/** What cameras can do beyond the page's types. */
interface Abilities {
  zoom?: { min: number; max: number }
}
interface Adjustment {
  zoom?: number
  pointsOfInterest?: { x: number; y: number }[]
}

/** Show `preview` in a video element, and close the camera with the page. */
export class LiveCamera {
  flash: FlashMode = 'auto'
  readonly preview: MediaStream
  readonly zoomRange: { min: number; max: number }
  private readonly track: MediaStreamTrack
  private readonly shutter: ImageCapture

  constructor(preview: MediaStream) {
    this.preview = preview
    this.track = preview.getVideoTracks()[0]!
    this.shutter = new ImageCapture(this.track)
    this.zoomRange = (this.track.getCapabilities() as Abilities).zoom ?? { min: 1, max: 1 }
  }

  /** Always a JPEG, though some cameras give another kind. */
  async takePicture() {
    const { fillLightMode = [] } = await this.shutter.getPhotoCapabilities()
    const light = lights[this.flash]
    const photo = await this.shutter.takePhoto(fillLightMode.includes(light) ? { fillLightMode: light } : {})
    return photo.type === 'image/jpeg' ? photo : images.fit(photo, { width: Infinity, height: Infinity })
  }

  zoom = (factor: number) => this.adjust({ zoom: factor })

  /** Focus and exposure at a point of the picture, given as shares of its width and height. */
  focusAt = (x: number, y: number) => this.adjust({ pointsOfInterest: [{ x, y }] })

  close() {
    this.track.stop()
  }

  private adjust(adjustment: Adjustment) {
    return this.track.applyConstraints({ advanced: [adjustment as MediaTrackConstraintSet] })
  }
}
