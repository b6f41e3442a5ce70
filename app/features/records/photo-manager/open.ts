import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { PhotoManagerController } from './photo-manager-controller.ts'

const photoManagerPage = definePage({
  name: 'photo-manager',
  controller: PhotoManagerController,
  view: () => import('./PhotoManagerView.vue'),
})

/** Shows all photos of a record, to add others and to take some out. */
export const openPhotoManager = (record: DbMenstruation, prevController: BaseController) =>
  push(photoManagerPage, { prevController, argv: record })
