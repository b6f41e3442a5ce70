import { HomeLoaddingCompleted } from '#app/data/app-events/home-loadding-completed.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followUnreadCount } from '#app/services/messages/unread-count.ts'

/** Belongs to the dashboard: its list may be shown again long after the channels have come. */
export class MyListController extends BaseController {
  isLoading = true
  unreadCount = 0

  override onInit() {
    this.eventListen(HomeLoaddingCompleted, () => (this.isLoading = false))
    this.own(followUnreadCount((count) => (this.unreadCount = count)))
  }
}
