import { debugLog } from '#app/base/log.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { downloadPackage } from './download-package.ts'

/** Takes the address of a package and answers with the package. Whoever closes the dialog ends the download. */
export class DownloadController extends BaseController<string, Blob> {
  /** From 0 to 1. */
  progress = 0
  private readonly ending = new AbortController()

  override async onInit() {
    const { signal } = this.ending
    try {
      this.popAndBack(await downloadPackage(this.argv, { signal, progress: (part) => (this.progress = part) }))
    } catch (error) {
      if (signal.aborted) return
      debugLog('The update could not be downloaded', { error, tag: 'update' })
      this.popAndBack()
      snackbar('下载失败', '请稍后重试')
    }
  }

  override onClose() {
    this.ending.abort()
  }
}
