import { defineAsyncComponent } from 'vue'
import type { Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { settled } from './in-turn.ts'

/** The months of a topic's diary, with a mark below each day that has an entry. */
export const DiaryCalendar = defineAsyncComponent(() => import('./DiaryCalendar.vue'))

interface Opening {
  /** The entry itself, for who has it. Without one the entry of the day is looked for, and begun. */
  entry?: DbMenstruation
  /** Today, unless it is given. */
  day?: Day
  /** Shown to be read: a tap on the pencil begins to write. */
  isReading?: boolean
}

/** Opens the diary that a topic shows, on one of its days; answers when it is closed again. */
export async function showDiary(topic: DbTags, prevController: BaseController, opening: Opening = {}) {
  const { DiaryEditorController } = await import('./diary-editor-controller.ts')
  // The page that was closed last may still be storing this day.
  await settled()
  const page = definePage({
    name: 'diary',
    controller: DiaryEditorController,
    view: () => import('./DiaryEditorView.vue'),
  })
  await push(page, { prevController, argv: { topic, ...opening } })
}

/** Today's page of the calendar's own diary. */
export const showTodaysDiary = async (prevController: BaseController) =>
  showDiary(await getThemePages(prevController.currentCalendar).getPageTag(), prevController)
