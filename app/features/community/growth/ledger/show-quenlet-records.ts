/*
 * Opens the ledger of coins as a page on the navigation stack, on top of the one that asks for it.
 */
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { QuenletRecordsController } from './quenlet-records-controller.ts'

const recordsPage = definePage({
  name: 'coins',
  controller: QuenletRecordsController,
  // Imported only when it is called; the controller comes with this module.
  view: () => import('./QuenletRecords.vue'),
})

/** Shows what the user has earned and spent. */
export const showQuenletRecords = (prevController: BaseController) => push(recordsPage, { prevController })
