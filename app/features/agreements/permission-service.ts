import { showDialog } from '#app/kit/dialog/dialog.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { permissions } from '#app/platform/permissions.ts'

const voicePermission = definePage({ name: 'voice-permission', view: () => import('./VoicePermissionDialog.vue') })

const isGranted = async (name: 'microphone' | 'speech') => (await permissions.status(name)) === 'granted'

/**
 * Whether the app may ask the phone for the microphone: the user has already allowed it,
 * or agrees now that he has read what it is for.
 */
export async function requestSpeechToTextDialog() {
  if ((await isGranted('speech')) && (await isGranted('microphone'))) return true
  return (await showDialog(voicePermission, { isPersistent: true })) === true
}

export const requestRecordDialog = () => isGranted('microphone')
