import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { codeCamera, type CodeCamera } from '#app/platform/code-camera.ts'
import { images } from '#app/platform/images.ts'
import { lifecycle, type LifecycleState } from '#app/platform/lifecycle.ts'
import { detour } from '#app/services/photos/detour.ts'

const pause = 100
/** A code that blurs for a moment is still the same. */
const outOfSight = 1500

/**
 * Finds codes, before the camera or in a picture. Each detection has the texts of all codes that were seen together;
 * the next one is looked for when the last has been dealt with, and until then the camera is off.
 */
export class CodeScan {
  preview?: MediaStream
  /** Why nothing can be scanned. */
  problem = ''
  private camera?: CodeCamera
  private isClosed = false
  private isAway = false
  private wake = () => {}
  private held = { texts: '', at: 0 }

  constructor() {
    return shallowReactive(this)
  }

  /** Looks through the camera until `close`, but not while the app is in the background. */
  async *watch(video: HTMLVideoElement): AsyncGenerator<string[]> {
    const cancel = lifecycle.onChange((state) => this.follow(state))
    try {
      while (!this.isClosed) {
        const texts = await this.look(video)
        if (texts) yield texts
        else if (this.isAway || this.problem) await new Promise<void>((wake) => (this.wake = wake))
      }
    } finally {
      cancel()
    }
  }

  /** One detection, without texts when the picture shows no code. */
  async *read(picture: Blob): AsyncGenerator<string[]> {
    yield await images.codes(picture)
  }

  close() {
    this.isClosed = true
    this.turnOff()
    this.wake()
  }

  private follow(state: LifecycleState) {
    const wasAway = this.isAway
    this.isAway = state === 'paused' || state === 'detached'
    if (this.isAway) this.turnOff()
    else if (wasAway) this.wake()
  }

  private async look(video: HTMLVideoElement) {
    try {
      const camera = await this.turnOn()
      for (; camera === this.camera; await clock.sleep(pause)) {
        const texts = await camera.read(video)
        if (camera !== this.camera || !this.isNews(texts)) continue
        // The last picture stays instead of a black one.
        video.pause()
        return texts
      }
    } catch (error) {
      debugLog('No codes can be scanned', { error, tag: 'scanner' })
      this.problem = isForbidden(error) ? '没有使用相机的权限，请在手机设置中打开' : '相机无法打开，请稍后再试'
    } finally {
      this.turnOff()
    }
  }

  private async turnOn() {
    const camera = await detour(codeCamera.open)
    // The user may have left while the phone asked for his permission.
    if (this.isClosed || this.isAway) camera.close()
    else Object.assign(this, { camera, preview: camera.preview, problem: '' })
    this.held.at = clock.now()
    return camera
  }

  private turnOff() {
    this.camera?.close()
    this.camera = undefined
  }

  /** What is held before the camera counts once. */
  private isNews(texts: string[]) {
    if (!texts.length) return false
    const before = this.held
    this.held = { texts: texts.join('\n'), at: clock.now() }
    return this.held.texts !== before.texts || this.held.at - before.at > outOfSight
  }
}

const isForbidden = (error: unknown) => (error as Error).name === 'NotAllowedError'
