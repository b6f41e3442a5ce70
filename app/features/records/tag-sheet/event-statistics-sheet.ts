/*
 * Opens a sheet with the records under a tag or a word, titled with its name. Called from a sheet
 * of the same name it opens nothing and returns undefined, so a tag pressed there doesn't stack
 * the sheet on itself.
 */
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { EventStatisticsController, type Wanted } from './event-statistics-controller.ts'
import EventStatisticsView from './EventStatisticsView.vue'

const eventStatisticsPage = definePage({
  name: 'tag-statistics',
  controller: EventStatisticsController,
  // The view is imported with this module and only wrapped in a promise, as a page expects a
  // loader.
  view: async () => ({ default: EventStatisticsView }),
})

export function showEventStatisticsBottomSheet(
  prevController: BaseController | undefined,
  isHeat: boolean,
  name: string,
  { keys = [], pageTag }: { keys?: string[]; pageTag?: DbTags } = {},
) {
  // Its own tag stands in the records of a sheet, too.
  if (prevController instanceof EventStatisticsController && prevController.argv.name === name) return undefined
  const argv: Wanted = { isHeat, name, keys, pageTag }
  return showPlatformModalBottomSheet(eventStatisticsPage, { prevController, title: name, argv })
}
