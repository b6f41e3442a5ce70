import { PhoneState } from './phone-state.ts'

export type Biometric = 'strong' | 'face' | 'fingerprint'
export type BiometricFault = 'NotAvailable' | 'NotEnrolled'

/** The phone can't ask at all; a user who isn't recognised is no fault but the answer false. */
export class BiometricError extends Error {
  readonly code: BiometricFault

  constructor(code: BiometricFault) {
    super(code)
    this.code = code
  }
}

/** The texts of the system's dialog, as far as it shows them. */
interface BiometricPrompt {
  reason: string
  title?: string
  hint?: string
  cancel?: string
}

/** `enrolled` set here holds over this device's own authenticator; `prompt` is the last one shown. */
const standIn = new PhoneState('biometrics', {
  enrolled: undefined as Biometric[] | undefined,
  outcome: true as boolean | BiometricFault,
  prompt: undefined as BiometricPrompt | undefined,
})

export const biometrics = {
  standIn,

  /** What the user set up on this device; empty also where there is no sensor. */
  async enrolled(): Promise<Biometric[]> {
    if (standIn.value.enrolled) return standIn.value.enrolled
    const { hasAuthenticator } = await import('./authenticator.ts')
    return (await hasAuthenticator()) ? ['strong'] : []
  },

  /** True once the device recognises its user by a key that it still has; it makes one where it has none. */
  async learn(prompt: BiometricPrompt): Promise<boolean> {
    if (standIn.value.enrolled) return this.authenticate(prompt)
    const { learnUser, verifyUser } = await import('./authenticator.ts')
    return (await verifyUser()) || ((await learnUser()) && verifyUser())
  },

  async authenticate(prompt: BiometricPrompt): Promise<boolean> {
    standIn.set({ prompt })
    if (standIn.value.enrolled) return pretend(standIn.value.outcome)
    const { verifyUser } = await import('./authenticator.ts')
    return verifyUser()
  },
}

function pretend(outcome: boolean | BiometricFault) {
  if (typeof outcome === 'string') throw new BiometricError(outcome)
  return outcome
}
