/*
 * Defines the page of tag folders once and opens it from a given controller; the view is imported
 * only when the page asks for it.
 */
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { pushUnique } from '#app/kit/navigation/stack.ts'
import { CategoryFoldersController } from './category-folders-controller.ts'

const foldersPage = definePage({
  name: 'category-folders',
  controller: CategoryFoldersController,
  view: () => import('./CategoryFoldersView.vue'),
})

export const showCategoryFolders = (prevController: BaseController) => pushUnique(foldersPage, { prevController })
