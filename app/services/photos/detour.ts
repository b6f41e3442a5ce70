import { LocalAuthService } from '#app/services/lock/local-auth-service.ts'

/** Sends the user to the camera or to a file dialog: that he leaves the app for it neither locks nor disconnects it. */
export async function detour<T>(leave: () => Promise<T>) {
  const appLock = LocalAuthService.instance
  appLock.lock()
  try {
    return await leave()
  } finally {
    appLock.unlock()
  }
}
