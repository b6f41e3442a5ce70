import { debugLog } from '#app/base/log.ts'
import { PhoneState } from './phone-state.ts'

export type Permission =
  | 'camera'
  | 'microphone'
  | 'speech'
  | 'photos'
  /** Every photo, where `photos` is limited to those that the user has chosen. */
  | 'allPhotos'
  | 'storage'
  | 'notifications'
  | 'location'
  /** The phone doesn't put the app to sleep to save power. */
  | 'battery'
  /** The app may hand packages to the phone's installer. */
  | 'install'

/** `denied` can still be asked for; `permanentlyDenied` only the system settings change. */
export type PermissionStatus = 'granted' | 'limited' | 'denied' | 'permanentlyDenied'

type Statuses = Partial<Record<Permission, PermissionStatus>>

/**
 * `known` holds over what the browser says, `answers` are what the user will say when asked.
 * A browser reaches only the photos that the user hands it: that is limited access.
 */
const standIn = new PhoneState('permissions', {
  known: { photos: 'limited', storage: 'granted', battery: 'denied', install: 'granted' } as Statuses,
  answers: { allPhotos: 'granted' } as Statuses,
})

export const permissions = {
  standIn,
  /** What was found out last, for pages that can't wait. */
  found: new PhoneState('foundPermissions', {} as Statuses),

  async status(permission: Permission): Promise<PermissionStatus> {
    const status = standIn.value.known[permission] ?? (await browserStatus(permission))
    permissions.found.set({ [permission]: status })
    return status
  },

  async request(permission: Permission): Promise<PermissionStatus> {
    const answer = standIn.value.answers[permission]
    if (answer) standIn.set({ known: { ...standIn.value.known, [permission]: answer } })
    else if ((await permissions.status(permission)) === 'denied') await ask(permission)
    return permissions.status(permission)
  },

  /** Opens the app's page in the system settings; false where the user must find it alone. */
  openSettings: async () => false,
}

const browserNames: Partial<Record<Permission, string>> = {
  camera: 'camera',
  microphone: 'microphone',
  speech: 'microphone',
  notifications: 'notifications',
  location: 'geolocation',
}

const statuses = { granted: 'granted', prompt: 'denied', denied: 'permanentlyDenied' } as const

async function browserStatus(permission: Permission): Promise<PermissionStatus> {
  const name = browserNames[permission] as PermissionName | undefined
  const found = name && (await navigator.permissions?.query({ name }))
  return found ? statuses[found.state] : 'denied'
}

/** The browser asks the user when a page first uses the thing; a refusal shows in the status. */
async function ask(permission: Permission) {
  try {
    await uses[permission]?.()
  } catch (error) {
    debugLog(`No permission for ${permission}`, { error, tag: 'Permissions' })
  }
}

const uses: Partial<Record<Permission, () => Promise<unknown>>> = {
  camera: () => tryMedia({ video: true }),
  microphone: () => tryMedia({ audio: true }),
  speech: () => tryMedia({ audio: true }),
  notifications: () => Notification.requestPermission(),
  location: () => new Promise((done, fail) => navigator.geolocation.getCurrentPosition(done, fail)),
}

async function tryMedia(wanted: MediaStreamConstraints) {
  const stream = await navigator.mediaDevices.getUserMedia(wanted)
  for (const track of stream.getTracks()) track.stop()
}
