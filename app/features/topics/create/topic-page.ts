/*
 * Ties the topic editor's controller to its view, which is imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { TopicCreateController } from './topic-create-controller.ts'

export const topicCreatePage = definePage({
  name: 'topic-create',
  controller: TopicCreateController,
  view: () => import('./TopicCreateView.vue'),
})
