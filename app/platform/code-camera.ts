/** What a browser that knows codes offers beyond the page's types. */
interface Detector {
  detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]>
}
interface DetectorType {
  new (): Detector
  getSupportedFormats(): Promise<string[]>
}

const detectorType = () => (globalThis as { BarcodeDetector?: DetectorType }).BarcodeDetector

/** Reads QR codes and bar codes. Show `preview` in a video element, and close the camera with the page. */
export class CodeCamera {
  readonly preview: MediaStream
  private readonly detector: Detector

  constructor(preview: MediaStream, detector: Detector) {
    this.preview = preview
    this.detector = detector
  }

  /** The text of a code that the video shows at this moment. */
  async read(video: HTMLVideoElement) {
    if (video.readyState < video.HAVE_CURRENT_DATA) return undefined
    const [code] = await this.detector.detect(video)
    return code?.rawValue
  }

  close() {
    for (const track of this.preview.getTracks()) track.stop()
  }
}

export const codeCamera = {
  /** Nothing where the phone can't read codes. */
  async open() {
    const Type = detectorType()
    if (!Type || !(await Type.getSupportedFormats()).length) return undefined
    const preview = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
    return new CodeCamera(preview, new Type())
  },
}
