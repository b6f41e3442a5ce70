/*
 * Offers copying, answering, reporting and deleting for a comment in a bottom sheet. The sheet
 * returns the text of the chosen action, so the words compared here must match those CommentMenu
 * gives back. Copying and reporting are handled here, while answering and deleting go to the
 * controller of the post's page.
 */
import type { Postcomments } from '#app/data/community/postcomments.ts'
import { showDeleteConfirmDialog } from '#app/features/agreements/index.ts'
import { showToast, snackbar } from '#app/kit/feedback/snackbar.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { clipboard } from '#app/platform/clipboard.ts'
import { PostOperationType } from '../cache/post-like-collection-request.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import CommentMenu from './CommentMenu.vue'
import type { PostDetailController } from './post-detail-controller.ts'

export async function showCommentMenu(comment: Postcomments, controller: PostDetailController) {
  const action = await showPlatformModalBottomSheet(CommentMenu, { prevController: controller, props: { comment } })
  if (action === '复制') await copy(comment.getContent())
  if (action === '回复') await controller.showCommentPanel(comment)
  if (action === '举报') report(comment)
  // The confirmation is asked for only after this choice, and a refusal leaves the comment alone.
  if (action === '删除' && (await showDeleteConfirmDialog())) controller.deleteComment(comment)
}

async function copy(text: string) {
  // Awaited first, so a failed write shows no message of success.
  await clipboard.write(text)
  showToast('已复制到剪贴板')
}

function report(comment: Postcomments) {
  PostListSharedCache.instance.onOperationComment(PostOperationType.report, comment)
  tellReported()
}

/** Also for whoever reports a post. */
export const tellReported = () =>
  snackbar('举报提示', '举报已提交，感谢您的反馈, 你也可以通过 [我的] - [联系我们]与叶叶直接联系', { duration: 5000 })
