import { entries, entriesIn, type Entry } from '#app/kit/navigation/entry.ts'
import { preload, replaceAll, type RouteName } from '#app/kit/navigation/routes.ts'
import { topEntry } from '#app/kit/navigation/stack.ts'
import { pauseSound } from '#app/platform/player.ts'

export const firstTab = '/home/big-event'
const otherTabs = ['/home/duskLeafPostHome', '/home/dusk-leaf-notes', '/home/profile'] as const

const shownTab = () => entriesIn('/home').at(-1)

export const isShown = (route: string) => shownTab()?.name === route

/** In an order that stays: a page that is moved loses its place. */
export const openTabs = () => entriesIn('/home').sort((a, b) => a.id - b.id)

export const prepareTabs = () => otherTabs.forEach(preload)

/** The tabs stay as they were left; choosing the one that is shown begins it afresh. */
export async function showTab(route: RouteName) {
  pauseSound()
  const known = openTabs().find(({ name }) => name === route)
  if (known && !isShown(route)) return raise(known)
  if (known && !(await known.requestClose())) return
  keepingTabs(() => replaceAll(route))
}

function raise(tab: Entry) {
  entries.splice(entries.indexOf(tab), 1)
  entries.push(tab)
}

/** A page that is opened by its name closes all others; the tabs step aside meanwhile. */
function keepingTabs(open: () => void) {
  const tabs = entriesIn('/home')
  entries.splice(1, tabs.length)
  open()
  entries.splice(1, 0, ...tabs)
}

/** Before the back button leaves the app it leads to the first tab. */
export function backToFirstTab() {
  if (topEntry() !== shownTab() || isShown(firstTab)) return false
  void showTab(firstTab)
  return true
}
