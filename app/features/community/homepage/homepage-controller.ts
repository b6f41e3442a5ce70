/*
 * Runs the page of one community user: two lists of posts, a strip of visitors, and hearts that
 * are gathered on the phone before they are sent. Opening builds the lists and then loads the
 * visitors, whose users pass through the shared cache. Each tap goes through giveHeart, which
 * shows it at once and restarts a timer. sendHearts empties the counter when that timer fires, or
 * when the page of somebody else closes.
 */
import { clock } from '#app/base/clock.ts'
import { generateUniqueId2 } from '#app/base/ids.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { getUserId } from '#app/base/login.ts'
import type { DbUser } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { tellDeed } from '../cache/tell-deed.ts'
import { PostListController } from '../feed/post-list-controller.ts'
import { ReqPost } from '../feed/post-requests.ts'
import { showDressUp, showUserDressup } from '../growth/dress-up/show-dress-up.ts'
import { addHeart } from './hearts.ts'
import { openVisitors } from './visitors/open-visitors.ts'
import { visitorsOf } from './visitors/visitor-info.ts'

/** Taps with less between them are told to the server together. */
const heartPause = 3000
const stripLength = 5

/** The page of one user of the community. */
export class HomepageController extends BaseController<DbUser> {
  /** What he has written, and what he keeps of others. */
  lists: PostListController[] = []
  visitors: DbUser[] = []
  private hearts = 0
  private heartTimer?: Cancel

  override onInit() {
    this.lists = ['homepage_vlog', 'homepage_favorite'].map((service) =>
      this.addAutoDisposeController(new PostListController(this.request(service)), service),
    )
    return this.loadVisitors()
  }

  /** The user's own hearts for himself count only when he stays. */
  override onClose() {
    if (!this.isOwn) this.sendHearts()
  }

  get user() {
    return this.argv
  }

  get isOwn() {
    return this.user.userId === getUserId()
  }

  giveHeart() {
    addHeart(this.user)
    this.hearts++
    // Dropping the old timer makes the pause run from the last tap: taps at 0, 2.9 and 5.8 seconds
    // lead to one message at 8.8 seconds with hearts 3.
    this.drop(this.heartTimer)
    this.heartTimer = this.own(clock.after(heartPause, () => this.sendHearts()))
  }

  openVisitors() {
    return openVisitors(this, this.user)
  }

  openDressUp() {
    return showDressUp(this)
  }

  showDressUp() {
    return showUserDressup(this, this.user)
  }

  editProfile() {
    return toNamed('/home/profile/profile-settings', { prevController: this, argv: { showAccountActions: false } })
  }

  private sendHearts() {
    const { hearts, user: { userId } } = this
    // With a count of 0 nothing is sent, as when the page closes after the timer has fired. The
    // counter is cleared without waiting for an answer, so the next tap starts a new batch at 1.
    if (hearts) void tellDeed({ userId, hearts, uuid: generateUniqueId2() })
    this.hearts = 0
  }

  /** Others leave a trace when they look at them. */
  private async loadVisitors() {
    const request = this.isOwn ? visitorsOf(this.user) : this.request('homepage_open')
    const reply = await WebSocketController.businessInstance.sendAsync(request, RespListModel)
    if (!reply) return
    const cache = PostListSharedCache.instance
    // All users of the reply are added before the strip looks up its first five by id, so it shows
    // what the cache holds for them.
    cache.addUser(reply.users)
    this.visitors = reply.users.slice(0, stripLength).map(({ userId }) => cache.getUser(userId))
  }

  private request(service: string) {
    return new ReqPost(service, { channelId: this.user.userId })
  }
}
