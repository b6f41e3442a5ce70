import { showOverlayDialog } from '../overlay/dialog.ts'
import CardMenu from './CardMenu.vue'

export interface MenuEntry {
  label: string
  icon: string
  run(): unknown
  isDestructive?: boolean
  /** A line below it parts it from the next ones. */
  isLastOfGroup?: boolean
  /** Leaves the menu open. */
  isPassing?: boolean
}

/** Lifts the card out of its page and shows below it what can be done with it. */
export async function showCardMenu(card: HTMLElement, entries: readonly MenuEntry[]) {
  const entry = await showOverlayDialog(CardMenu, { props: { entries, card }, isBlur: true, isFill: true })
  await entry?.run()
}
