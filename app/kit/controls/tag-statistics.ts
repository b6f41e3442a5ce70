import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '../controller.ts'

type ShowStatistics = (
  prevController: BaseController | undefined,
  isHeat: boolean,
  name: string,
  options?: { keys?: string[]; pageTag?: DbTags },
) => unknown

let show: ShowStatistics = () => {}

/** The records' pages tell here how they show what lies under a tag. */
export function setEventStatisticsBottomSheet(showStatistics: ShowStatistics) {
  show = showStatistics
}

/** What a tap on a tag opens, wherever it stands. */
export const showEventStatisticsBottomSheet: ShowStatistics = (...given) => show(...given)
