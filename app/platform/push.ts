import { PhoneState } from './phone-state.ts'

const standIn = new PhoneState('push', { registrationId: '' })

/** The push service. No browser has it, so a device there has no registration id until one is set. */
export const push = {
  standIn,
  registrationId: async () => standIn.value.registrationId,
}
