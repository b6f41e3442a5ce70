import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

/** The documents that the user has made of his records, and the way to another one. */
export async function showPdfExports(prevController: BaseController) {
  const { PdfExportManagerController } = await import('./pdf-export-manager-controller.ts')
  const page = definePage({
    name: 'pdf-exports',
    controller: PdfExportManagerController,
    view: () => import('./PdfExportManagerView.vue'),
  })
  await push(page, { prevController })
}
