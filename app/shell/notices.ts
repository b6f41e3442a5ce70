import { confirm } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { goToStart } from '#app/kit/navigation/routes.ts'
import { closeOverlays } from '#app/kit/overlay/layer.ts'
import type { Notices } from '#app/link/notices.ts'
import { openLink } from '#app/platform/links.ts'

/** How the server link speaks to the user. */
export const pageNotices: Notices = {
  snackbar: (title, message, options) => snackbar(title, message, { ...options, isGeneral: true }),
  confirm,
  closeApp: () => window.close(),
  openLoginHome() {
    closeOverlays()
    goToStart()
  },
  async offerUpgrade(address) {
    if (await confirm('发现新版本', '现在下载并安装吗？', { confirm: '下载', cancel: '以后再说' })) openLink(address)
  },
}
