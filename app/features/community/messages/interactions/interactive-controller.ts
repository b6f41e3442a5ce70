/*
 * Loads the latest interactions with the posts and people they mention, marks what was unread as
 * read, and leads a tap to its page. Loading starts once, in onInit, and fills the posts that open
 * later looks up by id.
 */
import { PostModel, postModels } from '#app/data/community/post-model.ts'
import { getLoginUser } from '#app/data/user/db-user.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { interactions, markRead } from '#app/services/messages/inbox.ts'
import { PostListSharedCache } from '../../cache/post-list-shared-cache.ts'
import { openVisitors } from '../../homepage/visitors/open-visitors.ts'
import { openDetailView } from '../../post/open-detail-view.ts'
import { readInteractions, type Interaction } from './interaction.ts'
import { openUserList } from './open-user-list.ts'

const mostMessages = 100
const cache = PostListSharedCache.instance

/** What others did, as it was when the user came to look. */
export class InteractiveController extends BaseController {
  messages: Interaction[] = []
  private posts = new Map<number, PostModel>()

  override onInit() {
    return this.loadMessages()
  }

  open({ place, postId, userIds }: Interaction) {
    const post = this.posts.get(postId ?? 0)
    const user = getLoginUser()
    if (place === 'post')
      return post && !post.deleted ? openDetailView(post, { prevController: this, isSaveLocal: true }) : showToast('这条动态已被删除')
    // The visitors are those of the user who is logged in; without one nothing opens.
    if (place === 'visitors' && user) return openVisitors(this, user)
    if (place === 'users') return openUserList(this, userIds)
  }

  /** Whoever opens the page has read it all, also what can't be shown or is too old for the list. */
  private async loadMessages() {
    // This query has no limit: of 150 unread messages the list takes 100, but all 150 are marked.
    const unread = interactions().where({ isRead: 0 }).find()
    const found = await interactions().limit(mostMessages).find()
    const messages = readInteractions(found)
    const ids = messages.flatMap(({ postId }) => postId ?? [])
    const posts = (await postModels.where(({ id }) => id.isIn(ids)).find()).map(PostModel.shownFor)
    await cache.addStoredUsers([...messages.flatMap(({ userIds }) => userIds), ...posts.map(({ userId }) => userId)])
    this.posts = new Map(posts.map((post) => [post.id, post]))
    this.messages = messages
    // Marking comes last, so when posts or users fail to load, the messages stay unread.
    await markRead(await unread)
  }
}
