import type { PostModel } from '#app/data/community/post-model.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { push, pushUnique } from '#app/kit/navigation/stack.ts'
import type { ShownPost } from './post-detail-controller.ts'
import { postDetailPage } from './post-detail-page.ts'

interface Options extends Omit<ShownPost, 'post'> {
  prevController?: BaseController
}

/** Opens a post with its comments, or goes back to it where it is open already. One that a message leads to lies on top. */
export async function openDetailView(post: PostModel, { prevController, ...argv }: Options = {}) {
  const open = argv.isSaveLocal ? push : pushUnique
  await open(postDetailPage, { prevController, argv: { post, ...argv } })
}
