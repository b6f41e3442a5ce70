import { definePage } from '#app/kit/navigation/page.ts'
import { DuskLeafNotesController } from './dusk-leaf-notes-controller.ts'

export const notesPage = definePage({
  name: '/home/dusk-leaf-notes',
  controller: DuskLeafNotesController,
  view: () => import('./DuskLeafNotesView.vue'),
})
