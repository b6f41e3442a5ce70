import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/dusk-leaf-notes': () => import('./home/notes-page.ts').then(({ notesPage }) => notesPage),
}
