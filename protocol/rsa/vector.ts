/*
 * Raises two numbers at once in a WebAssembly kernel, which is started when the module loads.
 * Numbers cross over through the kernel's memory as 21 digits of 51 bits, held in doubles, which
 * are exact up to 53 bits. raisePair writes modulus, start values and exponent before it calls the
 * kernel, then reads both results from where the bases stood. It may be called only if hasVectors
 * is true.
 */
import { power } from './power.ts'

interface Kernel {
  memory: WebAssembly.Memory
  modulus: WebAssembly.Global
  value: WebAssembly.Global
  powers: WebAssembly.Global
  exponent: WebAssembly.Global
  isFused(): number
  raise(windows: number, negativeInverse: bigint): void
}

export type Pair = [bigint, bigint]

const digitCount = 21
const digitBits = 51n
const digitMask = (1n << digitBits) - 1n
const numberBits = digitBits * BigInt(digitCount)

const kernel = start()

/** Without it this processor or engine can't use `raisePair`. */
export const hasVectors = kernel !== undefined

/** Raises two numbers to the same power modulo an odd number of up to 1,040 bits. */
export function raisePair([a, b]: Pair, exponent: bigint, modulus: bigint): Pair {
  const { modulus: n, value, powers, raise } = kernel!
  // Montgomery form: x times 2^1071, modulo the modulus.
  const montgomery = (x: bigint) => (x << numberBits) % modulus
  write(n, modulus, modulus)
  write(powers, montgomery(1n), montgomery(1n))
  write(value, montgomery(a), montgomery(b))
  raise(writeExponent(exponent), negativeInverse(modulus))
  return [read(value, 0) % modulus, read(value, 1) % modulus]
}

function start() {
  const code = Uint8Array.fromBase64(power)
  if (!WebAssembly.validate(code)) return undefined
  const { exports } = new WebAssembly.Instance(new WebAssembly.Module(code))
  const made = exports as unknown as Kernel
  return made.isFused() ? made : undefined
}

/**
 * The two numbers are interleaved, lowest digit first: a's digits at even places, b's at odd ones.
 */
function write({ value: address }: WebAssembly.Global, a: bigint, b: bigint) {
  const digits = new Float64Array(kernel!.memory.buffer, address, 2 * digitCount)
  for (let i = 0; i < digits.length; i += 2) {
    digits[i] = Number(a & digitMask)
    digits[i + 1] = Number(b & digitMask)
    a >>= digitBits
    b >>= digitBits
  }
}

function read({ value: address }: WebAssembly.Global, half: 0 | 1) {
  const digits = new Float64Array(kernel!.memory.buffer, address, 2 * digitCount)
  let number = 0n
  for (let i = 2 * digitCount - 2; i >= 0; i -= 2) number = (number << digitBits) | BigInt(digits[i + half]!)
  return number
}

/**
 * Cuts the exponent into windows of 5 bits, highest first: 1000 becomes 31 and 8, and the count 2
 * is returned.
 */
function writeExponent(exponent: bigint) {
  const windows = Array.from(exponent.toString(32), (digit) => parseInt(digit, 32))
  new Uint8Array(kernel!.memory.buffer, kernel!.exponent.value).set(windows)
  return windows.length
}

/**
 * Newton's method: 1 is right modulo 2 for an odd number, and each round doubles the correct bits,
 * so six rounds cover all 51. An even number has no inverse here.
 */
function negativeInverse(odd: bigint) {
  let inverse = 1n
  for (let bits = 1n; bits < digitBits; bits *= 2n) inverse = (inverse * (2n - odd * inverse)) & digitMask
  return (-inverse) & digitMask
}
