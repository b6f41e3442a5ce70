/*
 * Drives the home tab of the community: its feed, its channels, the count of unread messages and
 * the ways to other pages. Channels come first from the phone's cache and then from the server,
 * whose answer replaces them and is kept for the next start. Writing a post goes through a
 * permission request and the composer to the detail view of the stored post.
 */
import { getUserId } from '#app/base/login.ts'
import { requestPhotoAndLocationPermission } from '#app/features/agreements/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tutorials } from '#app/kit/tutorials.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { followUnreadCount } from '#app/services/messages/unread-count.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import { cacheFind, cacheSetObject } from '#app/store/db-cache.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { showNewPostDialog } from '../compose/show-new-post-dialog.ts'
import { openHeartSpace } from '../homepage/open-heart-space.ts'
import { openHomepage } from '../homepage/open-homepage.ts'
import { openMessageCenter } from '../messages/open-message-center.ts'
import { openDetailView } from '../post/open-detail-view.ts'
import { ReqChannels, RespChannels, type PostChannel } from './channels.ts'
import { PostListController } from './post-list-controller.ts'
import { ReqPost } from './post-requests.ts'

/** The tab 心空. */
export class PostHomeController extends BaseController {
  /** Both ways to look at the posts show the same ones. */
  readonly feed = new PostListController(new ReqPost('getWishingTree'))
  /** The place in the carousel. */
  index = 0
  channels: PostChannel[] = []
  unreadCount = 0
  /** A second tap meanwhile would open a second composer. */
  private isAsking = false

  override onInit() {
    this.addAutoDisposeController(this.feed)
    this.own(followUnreadCount((count) => (this.unreadCount = count)))
    return this.loadChannels()
  }

  /** The introduction counts as seen even when it is left early. */
  override onReady() {
    // Where tutorials are off the flag stays unset, so the introduction can still come later.
    if (userSettings.isHeartSpace || !tutorials.value) return
    userSettings.isHeartSpace = true
    return openHeartSpace(this)
  }

  openOwnHomepage() {
    return openHomepage(this, PostListSharedCache.instance.getUser(getUserId()))
  }

  openMessages() {
    return openMessageCenter(this)
  }

  async writePost() {
    if (this.isAsking) return
    this.isAsking = true
    // The flag falls once the request is answered or fails. Without `finally`, a failure would
    // block the button for as long as this controller lives.
    const isAllowed = await requestPhotoAndLocationPermission({ showDialog: true }).finally(() => (this.isAsking = false))
    if (!isAllowed) return
    const post = await showNewPostDialog(this)
    // Nothing comes back when the composer ends without a stored post.
    if (!post) return
    // The home feed takes no new posts from the event, so an empty one has to ask again to show
    // the first. It isn't awaited, so the detail view opens without delay.
    if (!this.feed.posts.length) void this.feed.refresh()
    await openDetailView(post, { prevController: this })
  }

  /** Those of the last time, until the server has others. */
  private async loadChannels() {
    const known = await cacheFind(RespChannels)
    this.channels = known?.channels ?? []
    const onSuccess = (news: RespChannels) => {
      // An empty list changes neither the channels shown nor the kept ones.
      if (!news.channels.length) return
      this.channels = news.channels
      return cacheSetObject(news)
    }
    // Sent only after the cache has been read, since it needs the kept version.
    WebSocketController.businessInstance.send(new ReqChannels(known?.version), { expects: RespChannels, onSuccess })
  }
}
