import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { onBackPress } from '#app/kit/navigation/back.ts'
import { EventUpgradeDataUpgrade, type UpgradeAction } from '#app/link/sync/data-upgrade.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow } from '#app/store/db-cache.ts'
import { backToFirstTab } from './tabs.ts'

const newsOf: Partial<Record<UpgradeAction, string>> = {
  download: '正在更新数据中... 请不要关闭App哦 ✨',
  done: '本地数据库，同步完成啦！💕',
}

/** What surrounds the four tabs. */
export class DuskLeafHomeController extends BaseController {
  get isZenMode() {
    return cacheNow(CacheAttribute.isZenMode) === true
  }

  get unreadMessageCount() {
    return UserSession.instance.unreadMessageCount
  }

  override onInit() {
    this.own(onBackPress(backToFirstTab))
    this.eventListen(EventUpgradeDataUpgrade, ({ action }) => newsOf[action] && showToast(newsOf[action]))
  }
}
