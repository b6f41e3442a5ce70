/*
 * Leads an update from its address to the installer: permission to install, consent to the
 * network, download in a dialog, installation. Each step runs only if the one before it succeeded,
 * so a refusal ends it before anything is downloaded.
 */
import { staticFile } from '#app/base/environment.ts'
import { confirm, showDialog } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { wifi } from '#app/platform/connectivity.ts'
import { installer } from '#app/platform/installer.ts'
import { openLink } from '#app/platform/links.ts'
import { permissions } from '#app/platform/permissions.ts'
import { DownloadController } from './download-controller.ts'
import PermissionDialog from './PermissionDialog.vue'

const downloadDialog = definePage({
  name: 'app-update',
  controller: DownloadController,
  view: () => import('./DownloadDialog.vue'),
})

/** Whatever version stands there now. */
export const downloadLatestVersion = () => androidDownloadLatestVersion(staticFile('dusk_leaf.apk'))

/** Brings a newer app onto the phone. */
export async function androidDownloadLatestVersion(address: string) {
  if (!(await mayInstall(address)) || !(await mayUseNetwork())) return
  // The dialog answers without a package when the download fails or is closed, and then nothing is
  // installed.
  const update = await showDialog(downloadDialog, { argv: address, isPersistent: true })
  if (update) await install(update)
}

const isAllowed = async () => (await permissions.request('install')) === 'granted'

async function mayInstall(address: string) {
  if (await isAllowed()) return true
  const answer = await showDialog(PermissionDialog)
  // The browser takes over the download, so the answer below is false and the app's own way ends
  // here.
  if (answer === 'browser') openLink(address)
  // Choosing 'allow' is only the user's word; the phone is asked again and decides.
  return answer === 'allow' && isAllowed()
}

/**
 * On Wi-Fi no question is asked.
 */
const mayUseNetwork = async () =>
  wifi.value ||
  confirm('温馨提示', '当前正在使用移动网络\n您可以继续下载，或在连接WiFi后通过"我的"页面进行更新', {
    confirm: '继续下载',
    cancel: '稍后更新',
  })

async function install(update: Blob) {
  const { isSuccess, errorMessage = '未知错误' } = await installer.install(update)
  if (isSuccess) snackbar('提示', '安装成功', { icon: 'check_circle' })
  else snackbar('安装失败', errorMessage)
}
