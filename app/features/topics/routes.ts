/*
 * Maps the paths of the topic pages to functions that import them on demand.
 */
import type { NamedPages } from '#app/kit/navigation/routes.ts'

/**
 * Serves two paths; the argument's tag, not the path, decides between making and editing.
 */
const editor = () => import('./create/topic-page.ts').then(({ topicCreatePage }) => topicCreatePage)

export const pages: NamedPages = {
  '/home/dusk-leaf-notes': () => import('./home/notes-page.ts').then(({ notesPage }) => notesPage),
  '/home/dusk-leaf-notes/topic-create': editor,
  '/home/dusk-leaf-notes/topic-list': () => import('./list/topic-list-page.ts').then(({ topicListPage }) => topicListPage),
  '/home/dusk-leaf-notes/topic-list/topic-detail': editor,
}
