import { PhoneState } from './phone-state.ts'

interface Outcome {
  isSuccess: boolean
  errorMessage?: string
}

/** A browser installs no packages: this takes them in the installer's place and answers what the phone would. */
const standIn = new PhoneState('installer', { outcome: { isSuccess: true } as Outcome, installed: undefined as Blob | undefined })

export const installer = {
  standIn,

  async install(installed: Blob): Promise<Outcome> {
    standIn.set({ installed })
    return standIn.value.outcome
  },
}
