import { defineAsyncComponent, type Component } from 'vue'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import type { BaseController } from '#app/kit/controller.ts'

/** What each page is given. Its controllers belong to the notes home, which outlives it. */
export interface TopicPage {
  topic: DbTags
  prevController: BaseController
}

const coming = defineAsyncComponent(() => import('./home/ComingTopic.vue'))

/** The page that shows the topics of each template. */
export const topicPages: Record<ThemesTemplate, Component> = {
  diary: defineAsyncComponent(() => import('./diary/DiaryView.vue')),
  gallery: coming,
  accounting: coming,
  tags: coming,
  countDown: defineAsyncComponent(async () => (await import('#app/features/countdown/index.ts')).CountdownTopic),
  itemStore: defineAsyncComponent(async () => (await import('#app/features/item-stories/index.ts')).ItemStoryListView),
  digiGraph: coming,
}
