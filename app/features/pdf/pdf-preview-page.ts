/*
 * Ties the preview's controller to its view, which is imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { PdfPreviewController } from './pdf-preview-controller.ts'

export const pdfPreviewPage = definePage({
  name: 'pdf-preview',
  controller: PdfPreviewController,
  view: () => import('./PdfFilePreviewView.vue'),
})
