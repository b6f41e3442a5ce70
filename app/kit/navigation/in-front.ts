import { effectScope, watchEffect } from 'vue'
import type { BaseController } from '../controller.ts'
import { Entry, isInFront } from './entry.ts'

/** Resolves when nothing lies on the controller's page. What takes long needn't follow changes that nobody sees. */
export async function inFront({ routeEntry }: BaseController) {
  if (!(routeEntry instanceof Entry) || isInFront(routeEntry)) return
  const scope = effectScope(true)
  await new Promise<void>((done) => scope.run(() => watchEffect(() => isInFront(routeEntry) && done())))
  scope.stop()
}
