import type { PostModel } from '#app/data/community/post-model.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'

/** Lets the user write a post, or change one of his, and answers with what the server has stored. */
export async function showNewPostDialog(
  _prevController: BaseController,
  _edited?: PostModel,
): Promise<PostModel | undefined> {
  tellNotOpenYet()
  return undefined
}
