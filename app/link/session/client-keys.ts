/*
 * Loads the client's key pair, the public key from the preferences and the private one from
 * protected storage, and makes a new pair when either is missing.
 */
import { preferences } from '#app/platform/preferences.ts'
import { protectedStorage } from '#app/platform/protected-storage.ts'
import { generateKeys } from '#protocol/cipher.ts'
import { storedNames } from './stored-names.ts'

export type ClientKeys = Awaited<ReturnType<typeof generateKeys>>

export async function loadClientKeys(): Promise<ClientKeys> {
  const publicKey = preferences.text(storedNames.publicKey)
  const privateKey = await protectedStorage.read(storedNames.privateKey)
  return publicKey && privateKey ? { publicKey, privateKey } : makeClientKeys()
}

/** The public key is stored last: a half-written pair is made anew. */
async function makeClientKeys() {
  const keys = await generateKeys()
  // If writing stopped after the new private key, an old public key left here would be loaded with
  // it as a pair that doesn't match.
  await preferences.remove(storedNames.publicKey)
  await protectedStorage.write(storedNames.privateKey, keys.privateKey)
  await preferences.set(storedNames.publicKey, keys.publicKey)
  return keys
}
