/*
 * Converts RSA keys between PKCS#1 PEM text and the JWK form that Web Crypto imports and exports.
 * Reading strips the PEM lines, walks the DER sequence integer by integer and turns each into
 * Base64url; writing goes the other way. The two forms differ in leading zero bytes, so each
 * number passes through `withoutZeros` in both directions.
 */
import { type Bytes, join } from './bytes.ts'

/** The numbers of a PKCS#1 private key after its version, in their order and under their JWK names. */
const privateFields = ['n', 'e', 'd', 'p', 'q', 'dp', 'dq', 'qi'] as const

/**
 * DER type bytes: INTEGER here, SEQUENCE below.
 */
const integerTag = 0x02
const sequenceTag = 0x30

/** Reads a "RSA PUBLIC KEY"; one in X.509 form is refused. */
export function readPublicKey(pem: string): JsonWebKey {
  // An X.509 key has another sequence where the first integer is expected, so it already fails in
  // `readNumbers`. A zero comes back as an empty text and is refused below.
  const [n, e, ...rest] = readNumbers(pem, 'public')
  if (!n || !e || rest.length) throw new Error('Invalid public key format: two numbers expected')
  return { kty: 'RSA', n, e }
}

/** Reads a "RSA PRIVATE KEY". */
export function readPrivateKey(pem: string): JsonWebKey {
  // The version is skipped unread. Eight numbers must remain, nine with the version.
  const [, ...numbers] = readNumbers(pem, 'private')
  if (numbers.length !== privateFields.length) throw new Error('Invalid private key format: nine numbers expected')
  return { kty: 'RSA', ...Object.fromEntries(privateFields.map((field, i) => [field, numbers[i]])) }
}

export const writePublicKey = (key: JsonWebKey) => writePem('RSA PUBLIC KEY', [key.n!, key.e!])

/**
 * "AA" is a single zero byte in Base64url: the version 0 that stands before the key's own numbers.
 */
export const writePrivateKey = (key: JsonWebKey) =>
  writePem('RSA PRIVATE KEY', ['AA', ...privateFields.map((field) => key[field]!)])

function readNumbers(pem: string, kind: string) {
  try {
    // Drops whole lines by their dashes, which Base64 never contains, so a body that happens to
    // spell END stays complete.
    const body = pem.split('\n').filter((line) => !line.startsWith('-----')).join('')
    return numbersOf(Uint8Array.fromBase64(body)).map(toJwkNumber)
  } catch (cause) {
    throw new Error(`Invalid ${kind} key format: ${cause instanceof Error ? cause.message : cause}`, { cause })
  }
}

function numbersOf(der: Bytes) {
  const numbers: Bytes[] = []
  // Each round takes one integer off the front, until nothing of the sequence is left.
  for (let rest = readValue(der, sequenceTag).value; rest.length; ) {
    const { value, after } = readValue(rest, integerTag)
    numbers.push(value)
    rest = after
  }
  return numbers
}

function readValue(der: Bytes, tag: number) {
  if (der[0] !== tag) throw new Error(`tag ${tag} expected, found ${der[0]}`)
  // Below 0x80 the second byte is the length itself; above, it tells how many length bytes follow.
  // For 82 01 0a there are two, the length is 1 * 256 + 10 = 266 and the value starts at byte 4.
  const lengthBytes = der[1]! < 0x80 ? 0 : der[1]! - 0x80
  const start = 2 + lengthBytes
  const length = lengthBytes ? der.subarray(2, start).reduce((sum, byte) => sum * 256 + byte, 0) : der[1]!
  // Negated on purpose: if the length byte is missing, `start` is NaN, every comparison with it is
  // false, and the value is still refused.
  if (!(start + length <= der.length)) throw new Error('cut short')
  // Both are views into the same buffer, not copies.
  return { value: der.subarray(start, start + length), after: der.subarray(start + length) }
}

function writePem(label: string, numbers: string[]) {
  const der = writeValue(sequenceTag, join(numbers.map((number) => writeValue(integerTag, toDerNumber(number)))))
  return [`-----BEGIN ${label}-----`, ...der.toBase64().match(/.{1,64}/g)!, `-----END ${label}-----`].join('\n')
}

/**
 * The shortest DER length is chosen: 100 becomes one byte, 200 becomes 81 c8, and 266 becomes 82
 * 01 0a. Two length bytes are the most written here, so a value must stay below 65536 bytes.
 */
function writeValue(tag: number, value: Bytes) {
  const { length } = value
  const head = length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff]
  return join([Uint8Array.of(tag, ...head), value])
}

/** DER marks a positive number whose first bit is set with a zero byte; JWK has none. */
const toJwkNumber = (bytes: Bytes) =>
  withoutZeros(bytes).toBase64({ alphabet: 'base64url', omitPadding: true })

function toDerNumber(number: string) {
  const bytes = withoutZeros(Uint8Array.fromBase64(number, { alphabet: 'base64url' }))
  // A first byte of 0x80 or more would read as a negative number, so a zero goes before it. Zero
  // itself is empty by now and gets its one byte back.
  return bytes.length && bytes[0]! < 0x80 ? bytes : join([Uint8Array.of(0), bytes])
}

function withoutZeros(bytes: Bytes) {
  // Without any byte other than zero, `findIndex` gives -1 and the result is empty.
  const first = bytes.findIndex((byte) => byte !== 0)
  return bytes.subarray(first < 0 ? bytes.length : first)
}
