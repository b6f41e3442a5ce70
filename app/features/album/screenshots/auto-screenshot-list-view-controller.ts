import { PublishEvent } from '#app/data/app-events/publish-event.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { BaseController } from '#app/kit/controller.ts'
import { analyzeEventGroups } from '../photo-analyzer.ts'

/** A year's screenshots, sorted by occasion. */
export class AutoScreenshotListViewController extends BaseController<readonly DbFileInfo[]> {
  override onInit() {
    this.eventListen(PublishEvent, () => this.popAndBack())
  }

  /** What the library lost meanwhile is left out. */
  get eventGroups() {
    return analyzeEventGroups(this.argv.filter((screenshot) => !screenshot.isAssetEntityDeleted()))
  }
}
