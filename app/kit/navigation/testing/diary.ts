/*
 * Sets up a small app whose pages, routes and guards can be driven from outside through the
 * exported functions. The routes are set as soon as the module loads, and `openDiary` then starts
 * the app at its first page. Notes are opened through `pushUnique`, so a note that is already open
 * is returned to instead of being opened twice.
 */
import { BaseController, liveControllers } from '../../controller.ts'
import { confirm } from '../../dialog/dialog.ts'
import { openApp } from '../../testing/open-app.ts'
import { followBackButton } from '../back-button.ts'
import { entries } from '../entry.ts'
import { definePage } from '../page.ts'
import { goToStart, replaceAll, setRoutes, toNamed } from '../routes.ts'
import { open, push, pushUnique, topEntry } from '../stack.ts'

/** A small diary: a home with two tabs, a list of notes, and notes that lead to further ones. */
export class DiaryController extends BaseController {
  answer = ''
  readonly opened: number[] = []

  /**
   * The number is noted before the wait, which lasts until the note is closed. A note closed
   * without an answer, or one that was open already, gives an empty string.
   */
  async open(note: number) {
    this.opened.push(note)
    this.answer = (await showNote(this, note)) ?? ''
  }
}

export class NoteController extends BaseController<number, string> {}

/** Its first words never come. */
class SlowNoteController extends NoteController {
  override firstSight = new Promise<never>(() => {})
}

const home = definePage({ name: '/home', view: () => import('./HomeView.vue') })
const diary = definePage({
  name: '/home/diary',
  controller: DiaryController,
  view: () => import('./DiaryView.vue'),
})
const note = definePage({
  name: '/note',
  controller: NoteController,
  view: () => import('./NoteView.vue'),
  // Note 7 gets the name `/note#7`, so different notes can lie on each other.
  key: (number) => number,
})

const slowNote = definePage({ name: '/slow', controller: SlowNoteController, view: () => import('./NoteView.vue') })

export const showNote = (prevController: BaseController, argv: number) =>
  pushUnique(note, { prevController, argv })

// Restarting at `/home` leads to its initial `/home/diary`, which first opens `/home` as its host
// if none is left. `/scanner` has no page, so opening it only shows the notice.
setRoutes(
  {
    '/home': { page: async () => home, initial: '/home/diary' },
    '/home/diary': { page: async () => diary, outlet: '/home', motion: 'none' },
    '/home/album': { page: async () => diary, outlet: '/home', motion: 'none' },
    '/scanner': {},
  },
  () => '/home',
)

export function openDiary() {
  openApp()
  goToStart()
  followBackButton()
}

export { markdownToHtml } from '../../html.ts'

export const names = () => entries.map(({ name }) => name)
export const askSomething = () => void confirm('删除确认', '确定删除吗？')
export const openMissing = () => toNamed('/scanner')
export const restart = (name = '/home') => void replaceAll(name)
export const count = () => [liveControllers().length, document.querySelectorAll('*').length]

/** The first note is closed while the one above it asks whether it may be left. */
export async function goBackToClosing() {
  // The name must be the one `pushUnique` builds from the key, or the last call would open another
  // note instead of going back.
  const first = open(note, { argv: 1 }, { name: '/note#1' })
  open(note, { argv: 2 }).guard(async () => {
    first.close()
    return true
  })
  await pushUnique(note, { argv: 1 })
}

let release = () => {}

export function openLockedNote() {
  void push(note, { argv: 7 })
  // The guard refuses every close until the function kept here is called.
  release = topEntry()!.guard(() => false)
}

export const openSlowNote = () => void push(slowNote, { argv: 9 })

export const unlockNote = () => release()
