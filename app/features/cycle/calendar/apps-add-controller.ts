import type { DbApps } from '#app/data/apps/db-apps.ts'
import { BaseController } from '#app/kit/controller.ts'

/** For what may be recorded of the cycle. Its place on the page is kept; nothing stands there yet. */
export class AppsAddController extends BaseController<DbApps | undefined> {}
