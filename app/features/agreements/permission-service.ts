import { showDialog } from '#app/kit/dialog/dialog.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'

const voicePermission = definePage({ name: 'voice-permission', view: () => import('./VoicePermissionDialog.vue') })

const isGranted = async (name: 'microphone' | 'speech') => (await permissions.status(name)) === 'granted'

/** Tells the user first what it is for, unless he has already allowed it, and where to change a refusal. */
export async function askForMicrophone() {
  if ((await isGranted('speech')) && (await isGranted('microphone'))) return true
  if (!(await showDialog(voicePermission, { isPersistent: true }))) return false
  const isAllowed = await detour(async () => (await request('microphone')) && request('speech'))
  if (!isAllowed) snackbar('提示', '没有麦克风权限，请在系统设置中允许后再试')
  return isAllowed
}

const request = async (name: 'microphone' | 'speech') => (await permissions.request(name)) === 'granted'

export const requestRecordDialog = () => isGranted('microphone')
