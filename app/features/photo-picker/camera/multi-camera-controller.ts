/*
 * Runs the camera page: opens a camera, collects photos up to `maxCount` and sets flash, focus and
 * zoom. `onInit` brings back the shots kept earlier, then asks for permission, then opens a
 * camera. While none is open `live` is undefined, which also makes `takePicture` and
 * `switchCamera` do nothing. A photo lies in `photos` and is written by `keepShot` as well, until
 * `remove` or a confirmed farewell drops it.
 */
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { clamp } from '#app/base/numbers.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { confirmDiscard } from '#app/kit/save-change.ts'
import { camera } from '#app/platform/camera.ts'
import type { FlashMode, LiveCamera } from '#app/platform/live-camera.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'
import { dropShots, keepShot, leftShots } from './kept-shots.ts'

interface Point {
  x: number
  y: number
}

const nextFlash: Record<FlashMode, FlashMode> = { auto: 'always', always: 'off', off: 'auto' }

/** Takes several photos in a row. */
export class MultiCameraController extends BaseController<{ maxCount: number }> {
  /** Unknown until the phone has told which cameras it has. */
  cameras?: readonly string[]
  live?: LiveCamera
  photos: readonly File[] = []
  flash: FlashMode = 'auto'
  /** Where the picture was last made sharp, as shares of the preview's width and height. */
  focus?: Point
  zoom = 1
  private isBack = true
  private isTaking = false
  private cancelFocus: Cancel = () => {}

  override async onInit() {
    // Reads `live` at closing time, so it ends the camera that is open then, even after a switch.
    this.own(() => this.live?.close())
    this.own(() => this.cancelFocus())
    // `this.photos` is read after the wait, so a photo taken meanwhile isn't lost but follows the
    // older ones.
    this.photos = [...(await leftShots()), ...this.photos]
    // Until the user has agreed, the phone doesn't tell which cameras it has.
    await detour(() => permissions.request('camera'))
    this.cameras = await camera.list()
    if (this.cameras.length) await this.open()
  }

  get maxCount() {
    return this.argv.maxCount
  }

  async takePicture() {
    if (!this.live || this.isTaking) return
    if (this.photos.length >= this.maxCount) return snackbar('提示', `最多只能拍摄${this.maxCount}张照片`)
    // Set before the first `await`; otherwise two quick presses would both pass the limit with the
    // same count.
    this.isTaking = true
    try {
      const picture = await this.live.takePicture()
      // `dropShots` finds the kept file by this name later.
      const name = `${Math.trunc(clock.now())}.jpg`
      const photo = new File([picture], name, { type: 'image/jpeg' })
      this.photos = [...this.photos, photo]
      // Not awaited: the shutter is free again before the file is written, and a failed write
      // leaves the photo in `photos`.
      void keepShot(photo).catch((error) => debugLog('A shot is not kept', { error, tag: 'camera' }))
    } catch (error) {
      debugLog('The camera gave no picture', { error, tag: 'camera' })
      snackbar('错误', '拍照失败')
    }
    this.isTaking = false
  }

  remove(photo: File) {
    this.photos = this.photos.filter((other) => other !== photo)
    return dropShots([photo.name])
  }

  /** The shots lie nowhere else. */
  async mayClose() {
    if (!this.photos.length) return true
    const isSure = await confirmDiscard('放弃照片', '离开后，拍好的照片就找不回来了')
    if (isSure) await dropShots()
    return isSure
  }

  toggleFlash() {
    this.flash = nextFlash[this.flash]
    // A camera that opens later gets the mode in `open`.
    if (this.live) this.live.flash = this.flash
  }

  /** One after the other: a camera that opens beside another one would stay on. */
  async switchCamera() {
    if (!this.live) return
    this.isBack = !this.isBack
    await this.open()
  }

  async focusAt({ x, y }: Point) {
    this.focus = { x, y }
    // The timer of an earlier tap would otherwise clear the new mark too soon.
    this.cancelFocus()
    this.cancelFocus = clock.after(3000, () => (this.focus = undefined))
    try {
      await this.live?.focusAt(x, y)
    } catch (error) {
      debugLog('设置聚焦点失败', { error, tag: 'camera' })
    }
  }

  async zoomTo(factor: number) {
    // Without a camera the range is 1 to 1, so a factor of 3 ends as 1.
    const { min, max } = this.live?.zoomRange ?? { min: 1, max: 1 }
    const zoom = clamp(factor, min, max)
    if (zoom === this.zoom) return
    this.zoom = zoom
    await this.live?.zoom(zoom)
  }

  private async open() {
    this.live?.close()
    this.live = undefined
    try {
      // The order of the list decides: the first entry is taken for the back, the second for the
      // other side.
      const id = this.cameras![this.isBack ? 0 : 1]!
      const live = await detour(() => camera.open(id))
      // The page may have closed during the wait, when its cleanup found no `live`; this camera
      // would then stay on.
      if (this.isClosed) return live.close()
      Object.assign(live, { flash: this.flash })
      // `zoom` starts again with the camera, as `zoomTo` skips a factor that equals the stored
      // one.
      Object.assign(this, { live, zoom: 1 })
    } catch (error) {
      debugLog('The camera did not open', { error, tag: 'camera' })
      this.cameras = []
    }
  }
}
