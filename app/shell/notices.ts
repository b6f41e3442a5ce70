/*
 * Gives the server link its means to reach the user, from toasts and dialogs to the start page and
 * the upgrade offer.
 */
import { confirm } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { goToStart, isAtStart } from '#app/kit/navigation/routes.ts'
import { closeOverlays, overlays } from '#app/kit/overlay/layer.ts'
import type { Notices } from '#app/link/notices.ts'

const isTyping = () => document.activeElement?.matches('input, textarea, [contenteditable]') ?? false

/** How the server link speaks to the user. */
export const pageNotices: Notices = {
  // `isGeneral` comes last, so the caller's options can't switch it off.
  snackbar: (title, message, options) => snackbar(title, message, { ...options, isGeneral: true }),
  confirm,
  // Free means on the start page, with no overlay visible and no text field focused.
  isUserFree: () => isAtStart() && overlays.every(({ hidden }) => hidden) && !isTyping(),
  closeApp: () => window.close(),
  openLoginHome() {
    closeOverlays()
    goToStart()
  },
  async offerUpgrade(address) {
    const { androidDownloadLatestVersion } = await import('#app/features/self-update/index.ts')
    await androidDownloadLatestVersion(address)
  },
}
