import { PhoneState } from './phone-state.ts'

/** Whether the phone has any network; that the server answers is another matter. */
export const connectivity = new PhoneState<boolean>('connectivity', globalThis.navigator?.onLine ?? true)

/** False while every byte may cost the user money. */
export const wifi = new PhoneState<boolean>('wifi', connectionType() !== 'cellular')

function connectionType() {
  const { connection } = (globalThis.navigator ?? {}) as { connection?: { type?: string } }
  return connection?.type
}

if ('document' in globalThis) {
  addEventListener('online', () => connectivity.set(true))
  addEventListener('offline', () => connectivity.set(false))
}
