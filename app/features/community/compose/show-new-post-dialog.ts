import type { PostModel } from '#app/data/community/post-model.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { newPostPage } from './new-post-page.ts'

/** Lets the user write a post, or change one of his, and answers with what the server has stored. */
export async function showNewPostDialog(prevController: BaseController, edited?: PostModel) {
  const { result } = open(newPostPage, { prevController, argv: edited }, { motion: 'rise' })
  return result as Promise<PostModel | undefined>
}
