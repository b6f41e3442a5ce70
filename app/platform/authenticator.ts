import { openKeyValues } from './key-values.ts'

const stored = openKeyValues('authenticator')
const algorithms = [-7, -257]
const userVerified = 4

export const hasAuthenticator = async () =>
  (await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable?.()) ?? false

/** One key for all times: a new one takes the place of the last. */
const owner = new Uint8Array(16)

/** Makes the passkey by which this device recognises its user. Nothing leaves the device. */
export const learnUser = () => unlessRefused(enrol)

/** False also when the passkey was removed from the device: it doesn't tell. */
export async function verifyUser() {
  const id = (await stored.get('credential')) as ArrayBuffer | undefined
  return id !== undefined && unlessRefused(() => recognise(id))
}

async function unlessRefused(ask: () => Promise<boolean>) {
  try {
    return await ask()
  } catch (error) {
    if ((error as Error).name === 'NotAllowedError') return false
    throw error
  }
}

async function recognise(id: ArrayBuffer) {
  const allowCredentials = [{ id, type: 'public-key' as const }]
  const publicKey = { challenge: chance(32), allowCredentials, userVerification: 'required' as const }
  const found = (await navigator.credentials.get({ publicKey })) as PublicKeyCredential
  return isVerified((found.response as AuthenticatorAssertionResponse).authenticatorData)
}

async function enrol() {
  const publicKey: PublicKeyCredentialCreationOptions = {
    challenge: chance(32),
    rp: { name: document.title },
    user: { id: owner, name: document.title, displayName: document.title },
    pubKeyCredParams: algorithms.map((alg) => ({ alg, type: 'public-key' })),
    authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
  }
  const made = (await navigator.credentials.create({ publicKey })) as PublicKeyCredential
  await stored.set('credential', made.rawId)
  return isVerified((made.response as AuthenticatorAttestationResponse).getAuthenticatorData())
}

/** The flags follow the 32 bytes of the site's hash. */
const isVerified = (data: ArrayBuffer) => (new Uint8Array(data)[32]! & userVerified) !== 0

const chance = (length: number) => crypto.getRandomValues(new Uint8Array(length))
