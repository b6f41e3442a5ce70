import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import type { PostDetailController } from '../post/post-detail-controller.ts'
import { CommentController } from './comment-controller.ts'

const composer = definePage({ name: 'comment-composer', view: () => import('./CommentComposer.vue') })

/** Lets the user write to whom the page says. What the server has stored goes to `detail.addComment`. */
export async function showCommentComposer(detail: PostDetailController) {
  const controller = detail.findController(CommentController, CommentController, () => new CommentController(detail))
  await showPlatformModalBottomSheet(composer, {
    prevController: detail,
    props: { controller },
    showHandbar: false,
    backgroundColor: 'var(--card)',
  })
}
