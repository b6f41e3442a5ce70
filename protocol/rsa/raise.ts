/*
 * Does the RSA arithmetic for whole runs of blocks, with parsed keys kept by their PEM text. The
 * public way raises block by block modulo n. The private way takes blocks in pairs, since the
 * vector kernel raises two numbers at once, and works modulo p and q before it joins the halves.
 */
import { type Bytes, join, pieces } from '../bytes.ts'
import { readPrivateKey, readPublicKey } from '../keys.ts'
import { blockLength } from '../padding.ts'
import { remember } from '../remember.ts'
import { hasVectors, type Pair, raisePair } from './vector.ts'

type PrivateKey = Record<'p' | 'q' | 'dp' | 'dq' | 'qi', bigint>

const publicKey = remember((pem) => numbersOf(readPublicKey(pem), ['n', 'e']))
const privateKey = remember((pem) => numbersOf(readPrivateKey(pem), ['p', 'q', 'dp', 'dq', 'qi']))

export function raisePublic(blocks: Bytes, pem: string) {
  const { n, e } = publicKey(pem)
  return join(readBlocks(blocks).map((block) => writeBlock(raise(block, e, n))))
}

export function raisePrivate(blocks: Bytes, pem: string) {
  const key = privateKey(pem)
  const results = pairs(readBlocks(blocks)).flatMap((pair) => raisePairPrivate(pair, key))
  // With an odd number of blocks the last pair was filled up with a zero, whose result is cut off
  // here.
  return join(results.map(writeBlock)).subarray(0, blocks.length)
}

const raiseBoth = hasVectors
  ? raisePair
  : ([a, b]: Pair, exponent: bigint, modulus: bigint): Pair => [raise(a, exponent, modulus), raise(b, exponent, modulus)]

/** Works modulo each prime, which is four times faster, and joins the results. */
function raisePairPrivate([a, b]: Pair, { p, q, dp, dq, qi }: PrivateKey): Pair {
  const [ap, bp] = raiseBoth([a % p, b % p], dp, p)
  const [aq, bq] = raiseBoth([a % q, b % q], dq, q)
  // Adding q * p keeps the difference from going negative, as % on bigints keeps the sign. With p
  // = 5, q = 3, qi = 2 and the remainders 1 and 2: 2 * (1 - 2 + 15) = 28, 28 % 5 = 3, and 2 + 3 *
  // 3 = 11.
  const joined = (inP: bigint, inQ: bigint) => inQ + q * ((qi * (inP - inQ + q * p)) % p)
  return [joined(ap, aq), joined(bp, bq)]
}

function raise(base: bigint, exponent: bigint, modulus: bigint) {
  let result = 1n
  for (const bit of exponent.toString(2)) {
    result = (result * result) % modulus
    if (bit === '1') result = (result * base) % modulus
  }
  return result
}

/**
 * Three numbers x, y, z become [x, y] and [z, 0].
 */
const pairs = (numbers: bigint[]) =>
  numbers.flatMap((a, i): Pair[] => (i % 2 ? [] : [[a, numbers[i + 1] ?? 0n]]))

const readBlocks = (blocks: Bytes) => [...pieces(blocks, blockLength)].map((block) => BigInt(`0x${block.toHex()}`))

const writeBlock = (number: bigint) => Uint8Array.fromHex(number.toString(16).padStart(2 * blockLength, '0'))

function numbersOf<Name extends 'n' | 'e' | keyof PrivateKey>(key: JsonWebKey, names: Name[]) {
  const read = (name: Name) => BigInt(`0x${Uint8Array.fromBase64(key[name]!, { alphabet: 'base64url' }).toHex()}`)
  return Object.fromEntries(names.map((name) => [name, read(name)])) as Record<Name, bigint>
}
