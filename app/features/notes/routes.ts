/*
 * Defines the list of memos and the editor as pages whose code is loaded when a path is opened.
 * Two paths lead to the same list.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

const notes = async () => {
  // Awaited, as the definition needs the class itself; the view can follow later.
  const { NotesController } = await import('./notes-controller.ts')
  return definePage({ name: 'notes', controller: NotesController, view: () => import('./NotesView.vue') })
}

const editor = async () => {
  const { TextEditorController } = await import('./editor/text-editor-controller.ts')
  return definePage({
    name: '/text-editor',
    controller: TextEditorController,
    view: () => import('./editor/TextEditorView.vue'),
  })
}

export const pages: NamedPages = {
  '/home/menstruation/notes': notes,
  '/home/pelloqNotes': notes,
  '/text-editor': editor,
}
