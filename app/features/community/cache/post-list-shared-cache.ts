import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import { getLoginUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import type { Postcomments } from '#app/data/community/postcomments.ts'
import { react } from '#app/data/community/reactions.ts'
import { DbUser, dbUsers, getLoginUser } from '#app/data/user/db-user.ts'
import { getAnonymousUser } from '#app/data/user/save-user.ts'
import { OperationType, PostOperationType, reactions } from './post-like-collection-request.ts'
import { tellDeed } from './tell-deed.ts'

/** What all pages of the community have in common: who wrote all this, and what the user does with it. */
export class PostListSharedCache {
  static readonly instance = new PostListSharedCache()
  private readonly users = shallowReactive(new Map<number, DbUser>())
  private nobody?: DbUser

  /** Takes over who came with a page. Each user has one object, which is no row of the database. */
  addUser(users: readonly DbUser[]) {
    for (const user of users) {
      const known = this.users.get(user.userId)
      if (!known) this.users.set(user.userId, takeOver(new DbUser(), user))
      else if ((known.updatedAt ?? '') < (user.updatedAt ?? '')) takeOver(known, user)
    }
  }

  /** People of whom messages tell are stored on the phone. */
  async addStoredUsers(ids: Iterable<number>) {
    this.addUser(await dbUsers.where(({ userId }) => userId.isIn([...ids])).find())
  }

  /** The user himself as this phone knows him; a placeholder for those who never came. */
  getUser(userId: number): DbUser {
    const own = userId === getLoginUserId() ? getLoginUser() : undefined
    return own ?? this.users.get(userId) ?? (this.nobody ??= getAnonymousUser())
  }

  /** Shows at once; the server hears of it afterwards. A deleted post is gone from all lists. */
  onOperation(operation: PostOperationType, post: PostModel) {
    if (operation === PostOperationType.delete)
      post.forget().catch((error) => debugLog('A deleted post is still stored', { error, tag: 'community' }))
    const reaction = reactions[operation]
    void tellDeed({ operation, state: reaction && react(post, reaction), postId: post.id, operationType: OperationType.post })
  }

  /** A report is told without a state. */
  onOperationComment(operation: PostOperationType, comment: Postcomments) {
    if (operation === PostOperationType.delete) comment.deleted = now()
    const state = operation === PostOperationType.like ? react(comment, 'like') : undefined
    void tellDeed({ operation, state, postId: comment.id, operationType: OperationType.comment })
  }
}

function takeOver(known: DbUser, { ...newest }: DbUser) {
  for (const { name } of dbUsers.fields) Reflect.set(known, name, Reflect.get(newest, name))
  return known
}
