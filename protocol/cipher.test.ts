import { expect, test } from 'vitest'
import { fromUtf8 } from './bytes.ts'
import { decode } from './cipher.ts'
import vector from './cipher.vector.json' with { type: 'json' }

const { sender, receiver, sealed, plain } = vector

test('reads what another tool sealed', async () => {
  expect(fromUtf8(await decode(sealed, sender.publicKey, receiver.privateKey))).toBe(plain)
})
