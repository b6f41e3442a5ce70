import { PhoneState } from '#app/platform/phone-state.ts'

/** A browser has no WeChat; `code` is what the user's consent there answers, nothing when refused. */
const standIn = new PhoneState('wechat', { isInstalled: false, code: undefined as string | undefined })

export const wechat = {
  isAvailable: () => standIn.value.isInstalled,
  onChange: (hear: () => void) => standIn.onChange(hear),
  /** Opens WeChat, where the user allows the log-in or not. */
  authorise: async () => standIn.value.code,
}
