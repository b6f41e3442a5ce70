/*
 * Opens the statistics of one tag as a page; the tag travels as `argv`, where TagsController picks
 * it up, and the view is loaded only when needed.
 */
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { pushUnique } from '#app/kit/navigation/stack.ts'
import { TagsController } from './tags-controller.ts'

const tagsPage = definePage({ name: 'tags-statistics', controller: TagsController, view: () => import('./TagsPage.vue') })

export const showTagsStatistics = (prevController: BaseController, tag: DbTags) =>
  pushUnique(tagsPage, { prevController, argv: tag })
