/*
 * Ties the controller to its view, which is imported on demand, and opens the page on the
 * navigation stack with the record as its argument. Callers get the `result` of the opened page.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { PublishRecordImageController } from './publish-record-image-controller.ts'

const publishRecordImagePage = definePage({
  name: 'photo-text',
  controller: PublishRecordImageController,
  view: () => import('./PublishRecordImage.vue'),
})

export const openPage = (argv: DbMenstruation | undefined, prevController: BaseController) =>
  open(publishRecordImagePage, { prevController, argv }, { motion: 'grow' }).result
