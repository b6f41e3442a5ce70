import type { PostModel } from '../community/post-model.ts'

/** The server has stored a new post, or an edited one. */
export class PostListEvent {
  readonly post: PostModel
  readonly isEdit: boolean

  constructor(post: PostModel, isEdit: boolean) {
    this.post = post
    this.isEdit = isEdit
  }
}
