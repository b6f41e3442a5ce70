import { effectScope, watchEffect } from 'vue'
import type { BaseController } from '../controller.ts'
import { Entry, isInFront } from './entry.ts'

/** Nothing lies on the controller's page. */
export const isSeen = ({ routeEntry }: BaseController) => !(routeEntry instanceof Entry) || isInFront(routeEntry)

/** Resolves when nothing lies on the controller's page. What takes long needn't follow changes that nobody sees. */
export async function inFront(controller: BaseController) {
  if (isSeen(controller)) return
  const scope = effectScope(true)
  await new Promise<void>((done) => scope.run(() => watchEffect(() => isSeen(controller) && done())))
  scope.stop()
}
