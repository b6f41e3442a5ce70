/*
 * Keeps the list of exported PDF files for a page with two tabs, and opens or deletes one of them.
 * Loading and deleting run inside `trying`, which turns a rejection into a toast, so a failure
 * there doesn't reach the caller. After an export or a deletion the list is read anew instead of
 * being patched.
 */
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { files } from '#app/platform/files.ts'
import { findPdfFiles, type PdfFile } from './pdf-files.ts'
import { pdfPreviewPage } from './pdf-preview-page.ts'
import { tellFailure } from './tell-failure.ts'

/** The documents that the user has made of his records. */
export class PdfExportManagerController extends BaseController {
  /** 0 shows the files, 1 makes another one. */
  tab = 0
  files: readonly PdfFile[] = []
  isLoading = true

  override onInit() {
    return this.load()
  }

  load() {
    return this.trying('加载文件失败', async () => {
      this.isLoading = true
      // The flag falls on failure too, while the old list stays, since the assignment isn't
      // reached then.
      this.files = await findPdfFiles().finally(() => (this.isLoading = false))
    })
  }

  async onExported() {
    this.tab = 0
    await this.load()
  }

  open({ path }: PdfFile) {
    return push(pdfPreviewPage, { argv: path })
  }

  async delete({ path }: PdfFile) {
    const question = '确定要删除此文件吗？此操作无法撤销。'
    if (!(await confirm('确认删除', question, { confirm: '删除', isDangerous: true }))) return
    await this.trying('删除文件失败', async () => {
      await files.remove(path)
      await this.load()
      showToast('文件已删除')
    })
  }

  private async trying(name: string, act: () => Promise<unknown>) {
    try {
      await act()
    } catch (error) {
      tellFailure(name, error)
    }
  }
}
