import { LocalAuthService } from '#app/services/lock/local-auth-service.ts'

/** Sends the user to the camera, a file dialog or a question of the phone's: the app isn't locked for it. */
export async function detour<T>(leave: () => Promise<T>) {
  LocalAuthService.instance.lock()
  try {
    return await leave()
  } finally {
    LocalAuthService.instance.unlock()
  }
}
