import type { BaseController } from '#app/kit/controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'

/** Where the header leads; the route table knows which of these pages are open yet. */
const opener = (name: string) => (prevController: BaseController) => toNamed(name, { prevController })

export const openQuestions = opener('/home/big-event/qa')
export const openDiary = opener('/text-editor')
export const openBaby = opener('/home/babyHome')
export const openGrowthTasks = opener('/home/big-event/growth-tasks')
