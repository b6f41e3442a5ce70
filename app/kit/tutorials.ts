import { PhoneState } from '#app/platform/phone-state.ts'

/** Whether new users are shown around. */
export const tutorials = new PhoneState('tutorials', true)
