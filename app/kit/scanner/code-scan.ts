import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { codeCamera, type CodeCamera } from '#app/platform/code-camera.ts'
import { detour } from '#app/services/photos/detour.ts'

const pause = 100

/** Looks for codes from opening to closing, and no longer keeps the camera on. */
export class CodeScan {
  preview?: MediaStream
  /** Why nothing can be scanned. */
  problem = ''
  private camera?: CodeCamera
  private isClosed = false

  constructor() {
    return shallowReactive(this)
  }

  /** Tells each code once for as long as it is held before the camera. */
  async run(video: HTMLVideoElement, tell: (text: string) => void) {
    try {
      await this.open()
      if (this.camera) await this.watch(this.camera, video, tell)
      else if (!this.isClosed) this.problem = '这台手机无法识别二维码和条形码'
    } catch (error) {
      debugLog('No codes can be scanned', { error, tag: 'scanner' })
      this.problem = isForbidden(error) ? '没有使用相机的权限，请在手机设置中打开' : '相机无法打开，请稍后再试'
      this.close()
    }
  }

  close() {
    this.isClosed = true
    this.camera?.close()
  }

  private async open() {
    this.camera = await detour(codeCamera.open)
    // The user may have left while the phone asked for his permission.
    if (this.isClosed) this.camera?.close()
    this.preview = this.camera?.preview
  }

  private async watch(camera: CodeCamera, video: HTMLVideoElement, tell: (text: string) => void) {
    for (let last: string | undefined; !this.isClosed; await clock.sleep(pause)) {
      const text = await camera.read(video)
      if (text && text !== last && !this.isClosed) tell(text)
      last = text
    }
  }
}

const isForbidden = (error: unknown) => (error as Error).name === 'NotAllowedError'
