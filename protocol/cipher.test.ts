/*
 * Checks the message cipher against independent implementations: a stored vector from another
 * tool, Node's own crypto and zlib, and the two RSA calculations against each other. Messages go
 * both ways, sealed elsewhere and opened here, then the reverse. The rest pins down which faults
 * must surface as CipherError and which must not, because that class tells the caller that a key
 * is out of date.
 */
import { constants, createSign, createVerify, privateDecrypt } from 'node:crypto'
import { gunzipSync, gzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { applyPrivateKey, applyPublicKey } from '#protocol/rsa'
import { fromBase64url, fromUtf8, join, pieces, toBase64url, toUtf8 } from './bytes.ts'
import { CipherError, decode, decodeOpen, encode, encodeOpen, generateKeys, type Sealed } from './cipher.ts'
import vector from './cipher.vector.json' with { type: 'json' }
import { blockLength, pad } from './padding.ts'
import { raisePrivate, raisePublic } from './rsa/raise.ts'

/**
 * Both key pairs are PEM texts, and `sealed` is `plain` sent from `sender` to `receiver`. The
 * tests below share them and must not change them.
 */
const { sender, receiver, sealed, plain } = vector

test('opens what another tool sealed', async () => {
  expect(fromUtf8(await decode(sealed, sender.publicKey, receiver.privateKey))).toBe(plain)
})

test('seals what another tool opens', async () => {
  // Encryption pads with random bytes, so the result can't be compared with a stored text. Node
  // takes it apart step by step instead.
  const { sign, data } = await encode(toUtf8(plain), receiver.publicKey, sender.privateKey)
  // The signature covers the encrypted bytes, not the plain text or the Base64, so it is checked
  // before anything is decrypted.
  expect(createVerify('sha256').update(fromBase64url(data)).verify(sender.publicKey, fromBase64url(sign))).toBe(true)
  const key = { key: receiver.privateKey, padding: constants.RSA_PKCS1_PADDING }
  const blocks = [...pieces(fromBase64url(data), blockLength)].map((block) => privateDecrypt(key, block))
  // PKCS#1 padding takes at least 11 bytes of a 256-byte block, which leaves 256 - 11 = 245 for
  // the text. The first block must be full and the second holds the remainder, so the vector's
  // text has to pack into two blocks.
  expect(blocks.map((block) => block.length)).toEqual([245, expect.any(Number)])
  expect(gunzipSync(Buffer.concat(blocks)).toString()).toBe(plain)
})

test('a message to a server whose key is unknown is signed and open', async () => {
  const { publicKey, privateKey } = await generateKeys()
  const message = await encodeOpen(toUtf8(plain), privateKey)
  expect(gunzipSync(fromBase64url(message.data)).toString()).toBe(plain)
  expect(fromUtf8(await decodeOpen(message, publicKey))).toBe(plain)
})

/**
 * Signs any bytes with the real sender's key. The signature check then passes, and a refusal has
 * to come from a later step.
 */
const signed = (data: Uint8Array): Sealed => ({
  sign: toBase64url(createSign('sha256').update(data).sign(sender.privateKey)),
  data: toBase64url(data),
})

/**
 * Each text is padded by itself, so the signature, the block length and the padding of the added
 * block all hold. What is wrong is only that text follows the end of the packed one.
 */
const withBlockAfterTheText = async () => {
  const texts = [pad(new Uint8Array(gzipSync(plain))), pad(toUtf8('more'))]
  return signed(await applyPublicKey(join(texts), receiver.publicKey))
}

// The third and fourth entries replace the keys used for opening; where they are absent, the right
// ones are taken. Messages are given as functions so that each is made within its own test. The
// five bytes of "short" are correctly signed and fail at the block length.
test.each<[string, () => Sealed | Promise<Sealed>, string?, string?]>([
  ['from someone else', () => sealed, receiver.publicKey],
  ['for someone else', () => sealed, sender.publicKey, sender.privateKey],
  ['checked with an X.509 key', () => sealed, vector.x509Key],
  ['without its padding', () => ({ ...sealed, sign: sealed.sign.replace(/=+$/, '') })],
  ['changed on the way', () => ({ ...sealed, data: `A${sealed.data.slice(1)}` })],
  ['that is no whole block', () => signed(toUtf8('short'))],
  ['with a good block after its end', withBlockAfterTheText],
])('refuses a message %s', async (_, message, from = sender.publicKey, to = receiver.privateKey) => {
  await expect(decode(await message(), from, to)).rejects.toThrow(CipherError)
})

test('a text that unpacks without end is no reason to drop a key', async () => {
  // 33 MiB of zeros pack into very little but exceed the default limit of 32 MiB. The error must
  // stay TooLarge, since a CipherError would blame the keys.
  const bomb = await encodeOpen(new Uint8Array(33 * 1024 * 1024), sender.privateKey)
  await expect(decodeOpen(bomb, sender.publicKey)).rejects.not.toBeInstanceOf(CipherError)
})

test('the browser calculates what the native library does', async () => {
  const blocks = crypto.getRandomValues(new Uint8Array(101 * blockLength))
  // `pieces` yields views, so this writes into `blocks` itself. RSA takes only numbers below the
  // modulus, whose first byte isn't zero, and a leading zero byte keeps each random block below
  // it.
  for (const block of pieces(blocks, blockLength)) block[0] = 0
  expect(raisePrivate(blocks, receiver.privateKey)).toEqual(await applyPrivateKey(blocks, receiver.privateKey))
  expect(raisePublic(blocks, receiver.publicKey)).toEqual(await applyPublicKey(blocks, receiver.publicKey))
})
