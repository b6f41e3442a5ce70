import { confirm, showDialog } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'

const permissionDialog = definePage({ name: 'permission', view: () => import('./PermissionDialog.vue') })

const voice = {
  title: '需要语音权限',
  text: '为了提供更好的语音服务体验，需要以下权限：',
  wanted: [
    { icon: 'record_voice_over', title: '语音识别权限', reason: '用于将您的语音转换为文字' },
    { icon: 'mic', title: '麦克风权限', reason: '用于录制您的语音内容' },
  ],
  confirm: '授权使用',
  cancel: '稍后再说',
}

const album = {
  title: '需要获取权限',
  text: '开启以下权限，即可使用智能整理功能:',
  wanted: [
    { icon: 'photo_library', title: '相册权限 - 用于导入照片' },
    { icon: 'location_on', title: '位置权限 - 用于记录照片位置' },
  ],
  confirm: '继续授权',
  cancel: '暂不授权',
}

const isGranted = async (name: 'microphone' | 'speech') => (await permissions.status(name)) === 'granted'

const explain = async (props: typeof voice | typeof album) =>
  (await showDialog(permissionDialog, { props, isPersistent: true })) === true

/** Tells the user first what it is for, unless he has already allowed it, and where to change a refusal. */
export async function askForMicrophone() {
  if (!userSettings.isAllowAppUseMicrophone) {
    snackbar('提示', '麦克风已关闭，请在“我的”的“隐私与安全”中打开')
    return false
  }
  if ((await isGranted('speech')) && (await isGranted('microphone'))) return true
  if (!(await explain(voice))) return false
  const isAllowed = await detour(async () => (await request('microphone')) && request('speech'))
  if (!isAllowed) snackbar('提示', '没有麦克风权限，请在系统设置中允许后再试')
  return isAllowed
}

const request = async (name: 'microphone' | 'speech') => (await permissions.request(name)) === 'granted'

/** Whether the app may look through all photos of the phone. With `showDialog` the user first reads what for. */
export async function requestPhotoAndLocationPermission({ showDialog = false } = {}) {
  const { photoLibrary } = await import('#app/platform/photo-library.ts')
  if (await photoLibrary.isOpen()) return true
  if (showDialog && !(await explain(album))) return false
  const access = await detour(photoLibrary.requestAll)
  if (access === 'granted') {
    // The photos are there without it.
    void detour(() => permissions.request('location'))
    return true
  }
  const isPartial = access === 'limited'
  const [title, text, cancel] = isPartial
    ? ['需要完整相册权限', '请在系统设置中允许访问所有照片，部分照片访问权限无法使用该功能', '稍后设置']
    : ['需要相册权限', '请允许访问相册权限以使用该功能', '取消']
  if (await confirm(title, text, { confirm: '去设置', cancel })) await openPhoneSettings()
  return false
}

/** Where the app can't open them, the user finds them with these words. */
export async function openPhoneSettings() {
  if (!(await permissions.openSettings())) snackbar('提示', '请在手机的系统设置中，允许应用访问照片')
}
