/*
 * Ties the topic list's controller to its view, imported on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { TopicListController } from './topic-list-controller.ts'

export const topicListPage = definePage({
  name: 'topic-list',
  controller: TopicListController,
  view: () => import('./TopicListView.vue'),
})
