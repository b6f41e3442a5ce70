/*
 * Encrypts each secret under one AES-GCM key and keeps the result with its IV in one store, the
 * key itself in another. Reading and writing both wait for `loadKey`, which finds or makes the key
 * once per thread.
 */
import { debugLog } from '#app/base/log.ts'
import { openKeyValues } from './key-values.ts'

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const cipher = 'AES-GCM'
const keys = openKeyValues('protected-key')
const secrets = openKeyValues('protected')
/**
 * Holds the promise, not the key, so calls that overlap share one search.
 */
let key: Promise<CryptoKey> | undefined

/** For the session id and the private key: encrypted with a key that the browser never gives out. */
export const protectedStorage = {
  async read(name: string): Promise<string | undefined> {
    const sealed = (await secrets.get(name)) as Sealed | undefined
    return sealed && open(name, sealed)
  },

  async write(name: string, secret: string) {
    // GCM must not meet the same IV twice under one key, so each write draws a new one.
    const iv = crypto.getRandomValues(new Uint8Array(12))
    // The name is authenticated too: a record moved to another name no longer decrypts.
    const settings = { name: cipher, iv, additionalData: bytes(name) }
    const data = await crypto.subtle.encrypt(settings, await loadKey(), bytes(secret))
    await secrets.set(name, { iv, data })
  },

  remove: (name: string) => secrets.remove(name),
}

async function open(name: string, { iv, data }: Sealed) {
  try {
    const settings = { name: cipher, iv, additionalData: bytes(name) }
    return new TextDecoder().decode(await crypto.subtle.decrypt(settings, await loadKey(), data))
  } catch (error) {
    debugLog(`The secret "${name}" can't be read`, { error, tag: 'ProtectedStorage' })
    return undefined
  }
}

const loadKey = () => (key ??= findKey())

/** Two threads may make a key at once: the first one stored holds for both. */
async function findKey() {
  const known = await keys.get('key')
  if (known) return known as CryptoKey
  const fresh = await crypto.subtle.generateKey({ name: cipher, length: 256 }, false, ['encrypt', 'decrypt'])
  await keys.update('key', (old) => old ?? fresh)
  // Read back rather than returning `fresh`: the thread that came second would otherwise encrypt
  // with a key nobody stored.
  return (await keys.get('key')) as CryptoKey
}

const bytes = (text: string) => new TextEncoder().encode(text)
