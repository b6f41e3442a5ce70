import { endCoveredNotices } from '../feedback/snackbar.ts'
import PageFrame from './PageFrame.vue'
import { entries, Entry, isLastPage, type EntryOptions, type Given, type Place } from './entry.ts'
import { tellNotLoaded } from './not-loaded.ts'
import { asPage, type AnswerOf, type ArgvOf, type Content, type Page } from './page.ts'

export const topEntry = () => entries.at(-1)

/** Opens at once; a view that must be loaded first follows. */
export function open(content: Content, options: EntryOptions = {}, place: Partial<Place> = {}) {
  const page = asPage(content)
  const entry = new Entry(page, { name: page.name, frame: PageFrame, parent: topEntry(), ...place }, options)
  entry.open()
  if (entry.place.frame === PageFrame) endCoveredNotices()
  if (page.view) entry.show(page.view)
  else loadView(entry, page)
  return entry
}

async function loadView(entry: Entry, page: Page) {
  try {
    entry.show(await page.load())
  } catch (error) {
    entry.close()
    tellNotLoaded(error)
  }
}

/** Answers with what the page was closed with. */
export const push = <C extends Content>(page: C, ...[options]: Given<ArgvOf<C>>) =>
  open(page, options).result as Promise<AnswerOf<C> | undefined>

/** Goes back to the page if it is open already, as far as the pages on it let themselves be closed. */
export async function pushUnique<Argv, Answer>(page: Page<Argv, Answer>, ...[options]: Given<Argv>) {
  const key = page.key?.(options?.argv as Argv)
  const name = key === undefined ? page.name : `${page.name}#${key}`
  const known = entries.find((entry) => entry.name === name)
  if (!known) return open(page, options, { name }).result as Promise<Answer | undefined>
  await closeAbove(known)
}

/** While a page asks whether it may close, the one below may go, too. */
async function closeAbove(entry: Entry) {
  while (entry.isOpen && topEntry() !== entry) if (!(await topEntry()!.requestClose())) return
}

/** Closes what lies on top; the last page stays. */
export const back = (result?: unknown) => {
  if (!isLastPage()) topEntry()!.close(result)
}
