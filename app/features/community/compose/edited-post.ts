import type { WallTime } from '#app/base/time.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import type { Written } from './compose-controller.ts'

/** The version of a post from which the user's changes count. */
export interface EditedPost {
  updatedAt?: WallTime
  /** What it says, then what was sent since and may have arrived. */
  versions: Written[]
}

export const whatSays = (post: PostModel): Written => ({ text: post.getContent(), images: post.images })

export const editedPost = (post: PostModel): EditedPost => ({ updatedAt: post.updatedAt, versions: [whatSays(post)] })

export const isNewer = (post: PostModel, { updatedAt = '' }: EditedPost) => (post.updatedAt ?? '') > updatedAt
