import type { Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { pushUnique } from '#app/kit/navigation/stack.ts'
import { settled } from './in-turn.ts'
import { storeLeft } from './store-left.ts'

export { default as DiaryCalendar } from './DiaryCalendar.vue'

export interface DiaryPage {
  /** The diary; without it the calendar's own one. */
  topic?: DbTags
  /** The entry; without it the one of the day, or a new one. */
  record?: DbMenstruation
  /** That of the timeline's current page, unless another one is given. */
  day?: Day
  /** Opens it for reading. */
  isReading?: boolean
}

/** Opens a day of a diary, and ends when that is left. */
export const showDiary = (prevController: BaseController, page?: DiaryPage) =>
  openWith(() => import('./diary-editor-controller.ts'), (code) => openDay(code, prevController, page))

async function openDay(
  { DiaryEditorController }: typeof import('./diary-editor-controller.ts'),
  prevController: BaseController,
  { topic, ...page }: DiaryPage = {},
) {
  const diary = definePage({ name: 'diary', controller: DiaryEditorController, view: () => import('./DiaryEditorView.vue') })
  const tag = topic ?? (await getThemePages(prevController.currentCalendar).getPageTag())
  // The page that was closed last may still be storing this day.
  await storeLeft()
  await settled()
  await pushUnique(diary, { prevController, argv: { ...page, topic: tag } })
}
