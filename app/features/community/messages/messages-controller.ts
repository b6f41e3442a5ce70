import type { DbMessages } from '#app/data/messages/db-messages.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { inFront } from '#app/kit/navigation/in-front.ts'
import { interactions, markRead, news } from '#app/services/messages/inbox.ts'
import { followUnreadCount } from '#app/services/messages/unread-count.ts'
import { askPhone, isAllowed } from '#app/services/reminders/notification-helper.ts'
import { mayRing } from '#app/services/settings/user-settings.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { openInteractions } from './interactions/open-interactions.ts'

const mostMessages = 100

/** News of the makers, and what others did last. */
export class MessagesController extends BaseController {
  systemMessages: DbMessages[] = []
  latestInteraction?: DbMessages
  unreadInteractions = 0
  isEmpty = false
  /** The phone may tell of new messages. */
  isNotified = mayRing()

  override async onInit() {
    this.own(followUnreadCount(() => this.loadMessages()))
    this.isNotified = await isAllowed()
  }

  async onRequestEnableNotification() {
    this.isNotified = await askPhone()
    if (!this.isNotified) snackbar('提示', '请在手机的系统设置中，允许应用发送通知')
  }

  openInteractions() {
    return openInteractions(this)
  }

  /** Whoever looks has read the news, also what is too old for the list. Messages that come while the user looks elsewhere wait for him. */
  private async loadMessages() {
    await inFront(this)
    const [systemMessages, unreadNews, latestInteraction, unreadInteractions] = await Promise.all([
      news().limit(mostMessages).find(),
      news().where({ isRead: 0 }).find(),
      interactions().first(),
      interactions().where({ isRead: 0 }).count(),
    ])
    if (latestInteraction) await PostListSharedCache.instance.addStoredUsers([latestInteraction.userId])
    const isEmpty = !systemMessages.length && !latestInteraction
    Object.assign(this, { systemMessages, latestInteraction, unreadInteractions, isEmpty })
    await markRead(unreadNews)
  }
}
