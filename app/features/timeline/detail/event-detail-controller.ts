import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'

/** The page of one record, which is read, edited and cared for there. */
export class EventDetailController extends BaseController {
  /** The record that was opened; it may be a follow-up note. */
  get event() {
    return this.arguments.argv as DbMenstruation
  }

  get isTop() {
    return this.event.isTop()
  }

  get location() {
    return this.event.locationName ?? ''
  }
}
