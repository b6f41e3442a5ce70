/*
 * Opens one PDF for the preview and shares the same file. Both ways fetch it through `read`, which
 * turns a missing file into an error: opening then sets `hasFailed`, sharing shows a toast.
 */
import { share } from '#app/kit/feedback/share.ts'
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { debugLog } from '#app/base/log.ts'
import { BaseController } from '#app/kit/controller.ts'
import { files } from '#app/platform/files.ts'
import { nameOf } from './pdf-files.ts'
import { tellFailure } from './tell-failure.ts'

/** One document, by the path of its file. */
export class PdfPreviewController extends BaseController<string> {
  document?: PDFDocumentProxy
  hasFailed = false

  override async onInit() {
    try {
      const { openPdf } = await import('./open-pdf.ts')
      const task = openPdf(new Uint8Array(await (await this.read()).arrayBuffer()))
      // Registered before the wait, so that closing the page while the document still loads ends
      // the task too.
      this.own(() => void task.destroy())
      this.document = await task.promise
    } catch (error) {
      debugLog('A document can not be shown', { error, tag: 'pdf' })
      this.hasFailed = true
    }
  }

  get name() {
    return nameOf(this.argv)
  }

  async share() {
    try {
      // Calls the imported function; the method of the same name is reached through `this`.
      await share([await this.read()], { text: '与您分享来自叶叶手记的PDF文件' })
    } catch (error) {
      tellFailure('分享失败', error)
    }
  }

  private async read() {
    const file = await files.read(this.argv)
    if (!file) throw new Error('文件不存在')
    return file
  }
}
