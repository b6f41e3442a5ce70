import type { PostModel } from '#app/data/community/post-model.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

interface Options {
  prevController?: BaseController
  /** The user wants to write a comment at once. */
  openCommentPanel?: boolean
}

/** Opens a post with its comments, or goes back to it where it is open already. */
export async function openDetailView(_post: PostModel, _options: Options = {}) {
  tellNotOpenYet()
}
