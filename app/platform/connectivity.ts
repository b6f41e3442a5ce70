import { PhoneState } from './phone-state.ts'

/** Whether the phone has any network; that the server answers is another matter. */
export const connectivity = new PhoneState<boolean>('connectivity', globalThis.navigator?.onLine ?? true)

if ('document' in globalThis) {
  addEventListener('online', () => connectivity.set(true))
  addEventListener('offline', () => connectivity.set(false))
}
