/*
 * Guards the PEM reader against taking letters within the Base64 body for the closing line.
 */
import { expect, test } from 'vitest'
import { readPublicKey, writePublicKey } from './keys.ts'

test('a key whose Base64 spells END is read whole', () => {
  const key = { kty: 'RSA', n: `sEND${'ENDB'.repeat(84)}EQ`, e: 'AQAB' }
  const pem = writePublicKey(key)
  // Makes sure that the body really contains the word; otherwise the next check would prove
  // nothing.
  expect(pem.split('\n').slice(1, -1).join()).toContain('END')
  expect(readPublicKey(pem)).toEqual(key)
})
