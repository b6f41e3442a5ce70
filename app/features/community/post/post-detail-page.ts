/*
 * Joins the post page's controller with a view that is loaded on demand, keyed by the post's id.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { PostDetailController } from './post-detail-controller.ts'

export const postDetailPage = definePage({
  name: '/community/post',
  controller: PostDetailController,
  view: () => import('./PostDetailView.vue'),
  key: ({ post }) => post.id,
})
