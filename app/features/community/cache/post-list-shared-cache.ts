import { shallowReactive } from 'vue'
import { getLoginUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import type { PostCollection } from '#app/data/community/post-collection.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import type { Postcomments } from '#app/data/community/postcomments.ts'
import { dbUsers, getLoginUser, type DbUser } from '#app/data/user/db-user.ts'
import { getAnonymousUser } from '#app/data/user/save-user.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { OperationType, PostLikeCollectionRequest, PostOperationType } from './post-like-collection-request.ts'

/** The count of a post that an operation changes, and what it makes of the post for the user himself. */
const effects = {
  is_like: ['like', 'like'],
  is_favorite: ['favorite', 'favorite'],
  is_love: ['love', 'love'],
  is_report: ['report', 'repost'],
} as const

const hasEffect = (operation: PostOperationType): operation is keyof typeof effects => operation in effects

/** What all pages of the community have in common: who wrote all this, and what the user does with it. */
export class PostListSharedCache {
  static readonly instance = new PostListSharedCache()
  private readonly users = shallowReactive(new Map<number, DbUser>())
  private readonly nobody = getAnonymousUser()

  /** Takes over who came with a page. Each user has one object. */
  addUser(users: readonly DbUser[]) {
    for (const user of users) {
      const known = this.users.get(user.userId)
      if (!known) this.users.set(user.userId, user)
      else if (known.updatedAt !== user.updatedAt) takeOver(known, user)
    }
  }

  /** The user himself as this phone knows him; a placeholder for those who never came. */
  getUser(userId: number): DbUser {
    const own = userId === getLoginUserId() ? getLoginUser() : undefined
    return own ?? this.users.get(userId) ?? this.nobody
  }

  /** Shows at once; the server hears of it afterwards. A deleted post is gone from all lists. */
  onOperation(operation: PostOperationType, post: PostModel) {
    if (operation === PostOperationType.delete) post.deleted = now()
    const state = hasEffect(operation) ? turn(operation, post) : undefined
    this.tell({ operation, state, postId: post.id, operationType: OperationType.post })
  }

  /** A report is told without a state. */
  onOperationComment(operation: PostOperationType, comment: Postcomments) {
    if (operation === PostOperationType.delete) comment.deleted = now()
    const state = operation === PostOperationType.like ? turn(operation, comment) : undefined
    this.tell({ operation, state, postId: comment.id, operationType: OperationType.comment })
  }

  private tell(values: Partial<PostLikeCollectionRequest>) {
    WebSocketController.businessInstance.send(PostLikeCollectionRequest.of(values))
  }
}

type Counted = { userOperate: PostCollection } & Partial<Record<(typeof effects)[keyof typeof effects][0], number>>

/** Answers what holds from now on. */
function turn(operation: keyof typeof effects, target: Counted) {
  const [count, mark] = effects[operation]
  const state = !target.userOperate[mark]
  target.userOperate[mark] = state
  target[count]! += state ? 1 : -1
  return state
}

function takeOver(known: DbUser, { ...newest }: DbUser) {
  for (const { name } of dbUsers.fields) Reflect.set(known, name, Reflect.get(newest, name))
}
