/*
 * Opens the sheet with a tag's curve. The controller's module is imported only on opening, and the
 * page is defined once its class is there; the import of Measured is for types alone.
 */
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import type { Measured } from './growth-data-controller.ts'

/** How the numbers of a tag went on; it may be known by its name alone. */
export function showStatisticsBottomSheet(prevController: BaseController, tag: DbTags | string) {
  // With a name alone, tag stays unset and the controller looks it up on each read.
  const argv: Measured = typeof tag === 'string' ? { name: tag } : { name: tag.name, tag }
  return openWith(() => import('./growth-data-controller.ts'), ({ GrowthDataController: controller }) => {
    const page = definePage({ name: 'value-statistics', controller, view: () => import('./BottomStatisticsView.vue') })
    return showPlatformModalBottomSheet(page, { prevController, title: argv.name, argv })
  })
}
