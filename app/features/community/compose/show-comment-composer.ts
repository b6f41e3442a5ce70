import { tellNotOpenYet } from '#app/kit/navigation/routes.ts'
import type { PostDetailController } from '../post/post-detail-controller.ts'

/** Lets the user write to whom the page says. What the server has stored goes to `detail.addComment`. */
export async function showCommentComposer(_detail: PostDetailController) {
  tellNotOpenYet()
}
