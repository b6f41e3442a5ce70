import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { GrowthDataController, type Measured } from './growth-data-controller.ts'

const statisticsPage = definePage({
  name: 'value-statistics',
  controller: GrowthDataController,
  view: () => import('./BottomStatisticsView.vue'),
})

/** How the numbers of a tag went on; it may be known by its name alone. */
export function showStatisticsBottomSheet(prevController: BaseController, tag: DbTags | string) {
  const argv: Measured = typeof tag === 'string' ? { name: tag } : { name: tag.name, tag }
  return showPlatformModalBottomSheet(statisticsPage, { prevController, title: argv.name, argv })
}
