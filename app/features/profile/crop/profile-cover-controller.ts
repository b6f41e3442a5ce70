/*
 * Runs the page on which a picked picture is turned, cropped and kept. On opening, the file's size
 * is read, the file is shown through an object URL, and a `Crop` takes over the geometry. Saving
 * cuts the picked file by the crop's current cut, stores the result with its record and closes the
 * page with that record as the answer.
 */
import { clock } from '#app/base/clock.ts'
import { isLogin } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { saveData } from '#app/data/file/local-copy.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { haptics } from '#app/platform/haptics.ts'
import { images } from '#app/platform/images.ts'
import { Crop } from './crop.ts'
import type { UploadConfig } from './upload-config.ts'

/** Pixels that are enough to see a picture that the browser can't show itself. */
const onScreen = { width: 2048, height: 2048 }

export class ProfileCoverController extends BaseController<UploadConfig, DbFileInfo> {
  crop?: Crop
  url = ''

  get pickedFile() {
    return this.argv.file
  }

  override onInit() {
    // The URL is read when this runs, so the one shown last is released.
    this.own(() => URL.revokeObjectURL(this.url))
    if (this.pickedFile) void this.open(this.pickedFile)
  }

  override onClose() {
    this.crop?.stop()
  }

  rotate(angle: number) {
    this.crop!.turnTo(angle)
    haptics.light()
  }

  reset() {
    this.crop?.reset()
    haptics.medium()
  }

  /** Few browsers show each form of photo that phones take. */
  async showReadable() {
    // Only the shown picture is replaced. The crop goes on counting in pixels of the picked file,
    // which is also what gets cut in the end.
    this.show(await images.fit(this.pickedFile!, onScreen))
  }

  async saveEditedImage() {
    // Until the size has been read there is no crop, and saving does nothing.
    if (!this.crop) return
    if (!isLogin()) return showToast('登录session 已过期，重新登录')
    // Taken before the work starts, so later movements don't change what is cut.
    const { cut } = this.crop
    const store = async () => this.popAndBack(await this.keep(await images.crop(this.pickedFile!, cut)))
    await atWork(() => tryToStore(store, '图片保存失败，请重试'))
  }

  private async open(file: File) {
    try {
      // Reading the size comes first: a file that fails here is never shown, and the page closes
      // without an answer.
      const size = await images.size(file)
      this.show(file)
      this.crop = new Crop(size, this.argv.aspectRatio ?? 1)
    } catch (error) {
      debugLog('The picture can not be read', { error, tag: 'profile' })
      showToast('图片无法使用，请换一张再试')
      this.popAndBack()
    }
  }

  private show(picture: Blob) {
    // The file may turn out readable only after the page has closed; a URL made then would have no
    // view to show it.
    if (this.isClosed) return
    URL.revokeObjectURL(this.url)
    this.url = URL.createObjectURL(picture)
  }

  /** Others are to see it, so it goes up whatever becomes of the calendar's records. */
  private async keep(picture: Blob) {
    const fileExt = picture.type === 'image/gif' ? 'gif' : 'jpg'
    // `storageMode` stands after the spread, so cloud wins over whatever the calendar's values
    // bring.
    const info = new DbFileInfo(DbFileInfoSourceType.cover, {
      fileType: DbFileInfoFileType.image,
      fileName: `profile_cover_${Math.floor(clock.now())}.${fileExt}`,
      fileExt,
      ...inCalendar(this.currentCalendar),
      storageMode: StorageMode.cloud,
    })
    await saveData(info, picture)
    await info.save()
    // Without a link it goes up by itself; a try that fails would only delay it.
    if (WebSocketController.businessInstance.isConnected) void uploadNow(info)
    return info
  }
}
