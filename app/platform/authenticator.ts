import { openKeyValues } from './key-values.ts'

const stored = openKeyValues('authenticator')
const algorithms = [-7, -257]
const userVerified = 4

export const hasAuthenticator = async () =>
  (await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable?.()) ?? false

/** Lets this device recognise its user by a passkey, made the first time. Nothing leaves the device. */
export async function verifyUser() {
  try {
    const id = (await stored.get('credential')) as ArrayBuffer | undefined
    return await (id ? recognise(id) : enrol())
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
    user: { id: chance(16), name: document.title, displayName: document.title },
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
