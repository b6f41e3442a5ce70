/*
 * Defines the notes home and fetches the topic pages' code after its view.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { loadTopicPages } from '../topic-pages.ts'
import { DuskLeafNotesController } from './dusk-leaf-notes-controller.ts'

export const notesPage = definePage({
  name: '/home/dusk-leaf-notes',
  controller: DuskLeafNotesController,
  view: async () => {
    const view = await import('./DuskLeafNotesView.vue')
    // Not awaited, so the home needn't wait.
    void loadTopicPages()
    return view
  },
})
