import { createApp } from 'vue'
import AppRoot from '../../AppRoot.vue'
import { BaseController } from '../../controller.ts'
import { followBackButton } from '../back-button.ts'
import { definePage } from '../page.ts'
import { goToStart, setRoutes } from '../routes.ts'
import { pushUnique } from '../stack.ts'
import '../../theme/theme.ts'

export { liveControllers } from '../../controller.ts'
export { cleanHtml, markdownToHtml } from '../../html.ts'
export { entries } from '../entry.ts'
export { replaceAll, toNamed } from '../routes.ts'
export { push, topEntry } from '../stack.ts'

/** A small diary: a home with two tabs, a list of notes, and notes that lead to further ones. */
export class DiaryController extends BaseController {
  answer = ''
  readonly opened: number[] = []

  async open(note: number) {
    this.opened.push(note)
    this.answer = (await showNote(this, note)) ?? ''
  }
}

export class NoteController extends BaseController {
  get number() {
    return this.arguments.argv as number
  }
}

const home = definePage({ name: '/home', view: () => import('./HomeView.vue') })
const diary = definePage({
  name: '/home/diary',
  controller: DiaryController,
  view: () => import('./DiaryView.vue'),
})
export const note = definePage({
  name: '/note',
  controller: NoteController,
  view: () => import('./NoteView.vue'),
  key: ({ argv }) => argv,
})

export const showNote = (prevController: BaseController, argv: number) =>
  pushUnique<string>(note, { prevController, argv })

setRoutes(
  {
    '/home': { page: async () => home, initial: '/home/diary' },
    '/home/diary': { page: async () => diary, outlet: '/home', motion: 'none' },
    '/home/album': { page: async () => diary, outlet: '/home', motion: 'none' },
    '/missing': {},
  },
  () => '/home',
)
createApp(AppRoot).mount('#app')
goToStart()
followBackButton()
