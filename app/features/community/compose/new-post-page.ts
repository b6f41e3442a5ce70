/*
 * Ties the post composer's controller to a view that is imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { NewPostController } from './new-post-controller.ts'

export const newPostPage = definePage({
  name: '/community/new-post',
  controller: NewPostController,
  view: () => import('./NewPostView.vue'),
})
