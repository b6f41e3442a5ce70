import { PostListEvent } from '#app/data/app-events/post-list-event.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import { ListItemController } from '#app/kit/lists/paged/list-item-controller.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { limits } from '#protocol/names.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { RespPostList, type ReqPost } from './post-requests.ts'

/** A feed: a list shows its `posts` and asks `older` for more near its end. */
export class PostListController extends ListItemController<PostModel> {
  declare readonly request: ReqPost
  /** What the user has deleted is gone, wherever he did it. */
  posts: readonly PostModel[] = []

  constructor(request: ReqPost) {
    super(PostListSharedCache.instance, request)
  }

  override onInit() {
    super.onInit()
    this.addEver(() => this.items.filter(({ deleted }) => !deleted), (posts) => (this.posts = posts))
    this.eventListen(PostListEvent, ({ post, isEdit }) => {
      if (!isEdit && this.request.takes(post)) this.items.unshift(post)
    })
  }

  protected override async fetchPage() {
    const reply = await WebSocketController.businessInstance.sendAsync(this.request, RespPostList)
    return reply && { rows: reply.posts, users: reply.users, hasMore: reply.posts.length >= limits.communityRows }
  }
}
