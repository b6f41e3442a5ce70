import type { Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

export interface DiaryPage {
  /** The diary; without it the calendar's own one. */
  topic?: DbTags
  /** The entry; without it the one of the day, or a new one. */
  record?: DbMenstruation
  /** Today, unless another one is given. */
  day?: Day
  /** Opens it for reading. */
  isReading?: boolean
}

/** Opens a day of a diary, and ends when that is left. */
export async function showDiary(_prevController: BaseController, _page: DiaryPage = {}) {
  tellNotOpenYet()
}
