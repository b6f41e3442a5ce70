import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'

/** The documents that the user has made of his records, and the way to another one. */
export const showPdfExports = (prevController: BaseController) =>
  openWith(() => import('./pdf-export-manager-controller.ts'), ({ PdfExportManagerController: controller }) =>
    push(definePage({ name: 'pdf-exports', controller, view: () => import('./PdfExportManagerView.vue') }), { prevController }),
  )
