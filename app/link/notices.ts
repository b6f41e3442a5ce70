import { debugLog } from '#app/base/log.ts'

/** What the user must be told or asked about the server; the shell connects it to the kit. */
export interface Notices {
  snackbar(title: string, message: string, options?: { duration?: number }): void
  confirm(title: string, content: string, options: { confirm: string; cancel: string }): Promise<boolean>
  /** The user sees the first page and does nothing there: a question disturbs nobody. */
  isUserFree(): boolean
  closeApp(): void
  /** Nobody is logged in any more. */
  openLoginHome(): void
  /** A newer app can be installed from this address. */
  offerUpgrade(address: string): void
}

/** Workers have no pages. */
const silent: Notices = {
  snackbar: (title, message) => void debugLog(`${title}: ${message}`, { tag: 'notices' }),
  confirm: async () => false,
  isUserFree: () => false,
  closeApp() {},
  openLoginHome() {},
  offerUpgrade() {},
}

let current = silent

export const notices = () => current

export function setNotices(shown: Notices = silent) {
  current = shown
}
