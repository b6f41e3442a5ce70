import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'

/** Where the header leads; the route table knows which of these pages are open yet. */
export const openQuestions = (prevController: BaseController) => toNamed('/home/big-event/qa', { prevController })
export const openDiary = (prevController: BaseController) =>
  openWith(() => import('#app/features/diary/index.ts'), ({ showDiary }) => showDiary(prevController))
export const openBaby = (prevController: BaseController) => toNamed('/home/babyHome', { prevController })
