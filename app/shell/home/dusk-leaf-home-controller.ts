/*
 * Runs what goes on around the tabs while the home page is there: the unread count, the back
 * button, toasts about data upgrades, invitations and rewards. Listeners are set up in `onInit`;
 * preloading the other tabs is put off until `onReady`. What has to end with the page is handed to
 * `own`.
 */
import { clock } from '#app/base/clock.ts'
import { hearInvitations } from '#app/features/chat/call/hear-invitations.ts'
import { hearRewards } from '#app/features/community/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { onBackPress } from '#app/kit/navigation/back.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { EventUpgradeDataUpgrade, type UpgradeAction } from '#app/link/sync/data-upgrade.ts'
import { LocalAuthService } from '#app/services/lock/local-auth-service.ts'
import { requestSyncNewMessage } from '#app/services/messages/sync-messages.ts'
import { followUnreadCount } from '#app/services/messages/unread-count.ts'
import { ResponseUnreadMessage } from '#app/services/messages/unread-messages.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import { backToFirstTab, firstTab, isShown, prepareTabs } from './tabs.ts'

const newsOf: Partial<Record<UpgradeAction, string>> = {
  download: '正在更新数据中... 请不要关闭App哦 ✨',
  done: '本地数据库，同步完成啦！💕',
}

/** What surrounds the four tabs. */
export class DuskLeafHomeController extends BaseController {
  unreadMessageCount = 0

  /** The zen mode leaves the first tab to itself; the others need the way back. */
  get isBarShown() {
    // In zen mode the bar is missing only while `firstTab` is shown.
    return !userSettings.isZenMode || !isShown(firstTab)
  }

  override onInit() {
    LocalAuthService.instance.askAtStart()
    // `backToFirstTab` answers false when the first tab is shown or another page lies on top, and
    // so leaves the press to others.
    this.own(onBackPress(backToFirstTab))
    this.eventListen(EventUpgradeDataUpgrade, ({ action }) => newsOf[action] && showToast(newsOf[action]))
    this.own(followUnreadCount((count) => (this.unreadMessageCount = count)))
    // This message only starts a sync; the number shown comes from `followUnreadCount`.
    this.own(WebSocketController.businessInstance.addListener(ResponseUnreadMessage, requestSyncNewMessage))
    hearInvitations(this)
    hearRewards(this)
  }

  /** What the first tab still has to do comes first. */
  override onReady() {
    this.own(clock.after(2000, prepareTabs))
  }
}
