import type { BaseController } from '#app/kit/controller.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { heartSpacePage } from './heart-space/heart-space-page.ts'

/** Presents the community to a user who is there for the first time. */
export const openHeartSpace = (prevController: BaseController) =>
  open(heartSpacePage, { prevController }, { motion: 'bloom' }).result
