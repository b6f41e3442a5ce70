import { h, shallowRef, triggerRef, type Component, type FunctionalComponent } from 'vue'
import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import type { BaseController } from '#app/kit/controller.ts'

/** What each page is given. Its controllers belong to the notes home, which outlives it. */
export interface TopicPage {
  topic: DbTags
  prevController: BaseController
}

/** In milliseconds: who looks at a page that couldn't be loaded gets it soon after the network is back. */
const patience = 3000

const loaders: (() => Promise<unknown>)[] = []

/** Drawn at once when its code is there: an async component would still wait, and the page be painted without it. */
function pageFrom(load: () => Promise<Component>): FunctionalComponent<TopicPage> {
  const page = shallowRef<Component>()
  const fetch = async () => (page.value ??= await load())
  loaders.push(fetch)
  const fetchAgain = (error: unknown) => {
    noteFailure(error)
    clock.after(patience, () => triggerRef(page))
  }
  return (given) => {
    if (page.value) return h(page.value, given)
    fetch().catch(fetchAgain)
  }
}

const noteFailure = (error: unknown) => debugLog('A page of the topics is not loaded yet', { error, tag: 'page' })

/** The page that shows the topics of each template. */
export const topicPages: Record<ThemesTemplate, Component> = {
  diary: pageFrom(async () => (await import('./diary/DiaryView.vue')).default),
  gallery: pageFrom(async () => (await import('#app/features/gallery/index.ts')).GalleryView),
  accounting: pageFrom(async () => (await import('#app/features/bookkeeping/index.ts')).AccountingDialogView),
  tags: pageFrom(async () => (await import('#app/features/tag-statistics/index.ts')).TagsTopic),
  countDown: pageFrom(async () => (await import('#app/features/countdown/index.ts')).CountdownTopic),
  itemStore: pageFrom(async () => (await import('#app/features/item-stories/index.ts')).ItemStoryListView),
  digiGraph: pageFrom(async () => (await import('#app/features/life/index.ts')).DigiGraphView),
}

/** Whoever turns to a topic then needn't wait for the code of its page. What fails is loaded when it is shown. */
export const loadTopicPages = () => Promise.all(loaders.map((load) => load())).catch(noteFailure)

/** Nor for the days of a diary. */
export async function prepareTopics(home: BaseController & { topics: readonly DbTags[] }) {
  try {
    await loadTopicPages()
    const { diaryOf } = await import('./diary/diary-controller.ts')
    const diaries = home.isClosed ? [] : home.topics.filter((topic) => topic.getTopicKeyword().template === ThemesTemplate.diary)
    for (const topic of diaries) diaryOf(topic, home)
  } catch (error) {
    noteFailure(error)
  }
}
