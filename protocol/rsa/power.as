// Powers of two numbers at once, one in each half of a vector. AssemblyScript; power.build.sh compiles it.
//
// A number has 21 digits of 51 bits, each kept as a float. A fused multiply-add rounds only once, so two of
// them give a product of digits exactly: the first its high half, the second what that left over. Added to a
// large constant, a half appears as an integer in the lower bits of the float; the bits of the constants
// themselves are taken out of the column sums in one go, by `bias`.

const DIGITS = 21
const BITS: i64 = 51
const MASK: i64 = (1 << 51) - 1
const DIGIT = 16
const NUMBER = DIGITS * DIGIT
const THREE = 3 * DIGIT
const WINDOWS = 32

const INTEGER: f64 = 4503599627370496.0 // 2^52
const HIGH: f64 = 10141204801825835211973625643008.0 // 2^103
const LOW: f64 = 6755399441055744.0 // 3 * 2^51

export const modulus: usize = memory.data(NUMBER, 16)
/** Holds the base, multiplied by 2^1071 as Montgomery's method has it, then the plain result. */
export const value: usize = memory.data(NUMBER, 16)
/** The powers 0 to 31 of the base; the first is set from outside. */
export const powers: usize = memory.data(NUMBER * WINDOWS, 16)
/** The exponent in digits of five bits, the highest first. */
export const exponent: usize = memory.data(256, 16)

const sums: usize = memory.data(NUMBER * 2, 16)
const productBias: usize = memory.data(NUMBER * 2, 16)
const squareBias: usize = memory.data(NUMBER * 2, 16)
const constants: usize = memory.data(32, 16)
const unit: usize = memory.data(NUMBER, 16)
let inverse = i64x2.splat(0)

setUpBias()

/** Tells whether this processor rounds a multiply-add once. */
export function isFused(): bool {
  const x = f64x2.splat(1 + 1.0 / 134217728)
  const rest = f64x2.relaxed_madd(x, x, f64x2.neg(f64x2.mul(x, x)))
  return f64x2.extract_lane(rest, 0) != 0
}

/** `negativeInverse` is -1 / modulus, modulo 2^51. */
export function raise(windows: i32, negativeInverse: i64): void {
  inverse = i64x2.splat(negativeInverse)
  // Read from memory, they stay in registers; written as constants, they would be made anew for each use.
  const high = v128.load(constants), both = v128.load(constants, 16)
  for (let power = powers + NUMBER; power < powers + WINDOWS * NUMBER; power += NUMBER) {
    multiply(power, power - NUMBER, value, high, both)
  }
  memory.copy(value, powerFor(0), NUMBER)
  for (let window = 1; window < windows; window++) {
    for (let i = 0; i < 5; i++) square(value, high, both)
    multiply(value, value, powerFor(window), high, both)
  }
  multiply(value, value, unit, high, both)
}

function powerFor(window: i32): usize {
  return powers + load<u8>(exponent + window) * NUMBER
}

function multiply(result: usize, a: usize, b: usize, high: v128, both: v128): void {
  memory.copy(sums, productBias, 2 * NUMBER)
  for (let i = 0; i < NUMBER; i += THREE) {
    addRow(sums + i, v128.load(a + i), v128.load(a + i, 16), v128.load(a + i, 32), b, b + NUMBER, high, both)
    reduce(sums + i, high, both)
  }
  carry(result)
}

function square(a: usize, high: v128, both: v128): void {
  memory.copy(sums, squareBias, 2 * NUMBER)
  for (let i = 0; i < NUMBER; i += THREE) {
    const x = v128.load(a + i), y = v128.load(a + i, 16), z = v128.load(a + i, 32)
    const next = a + i + THREE
    addRow(sums + 2 * i, x, y, z, a + i, next, high, both)
    addRow(sums + 2 * i + THREE, f64x2.add(x, x), f64x2.add(y, y), f64x2.add(z, z), next, a + NUMBER, high, both)
    reduce(sums + i, high, both)
  }
  carry(a)
}

/** Adds the product of three digits and the number from `b` to `end`. */
function addRow(sum: usize, x0: v128, x1: v128, x2: v128, b: usize, end: usize, high: v128, both: v128): void {
  let s0 = v128.load(sum), s1 = v128.load(sum, 16), s2 = v128.load(sum, 32)
  for (; b < end; b += THREE, sum += THREE) {
    let y = v128.load(b)
    let h = highHalf(x0, y, high)
    s0 = add(s0, lowHalf(x0, y, h, both))
    s1 = add(s1, h)
    h = highHalf(x1, y, high)
    s1 = add(s1, lowHalf(x1, y, h, both))
    s2 = add(s2, h)
    h = highHalf(x2, y, high)
    s2 = add(s2, lowHalf(x2, y, h, both))
    let s3 = add(v128.load(sum, 48), h)
    v128.store(sum, s0)

    y = v128.load(b, 16)
    h = highHalf(x0, y, high)
    s1 = add(s1, lowHalf(x0, y, h, both))
    s2 = add(s2, h)
    h = highHalf(x1, y, high)
    s2 = add(s2, lowHalf(x1, y, h, both))
    s3 = add(s3, h)
    h = highHalf(x2, y, high)
    s3 = add(s3, lowHalf(x2, y, h, both))
    let s4 = add(v128.load(sum, 64), h)
    v128.store(sum, s1, 16)

    y = v128.load(b, 32)
    h = highHalf(x0, y, high)
    s2 = add(s2, lowHalf(x0, y, h, both))
    s3 = add(s3, h)
    h = highHalf(x1, y, high)
    s3 = add(s3, lowHalf(x1, y, h, both))
    s4 = add(s4, h)
    h = highHalf(x2, y, high)
    s4 = add(s4, lowHalf(x2, y, h, both))
    v128.store(sum, s2, 32)
    s2 = add(v128.load(sum, 80), h)
    s0 = s3
    s1 = s4
  }
  v128.store(sum, s0)
  v128.store(sum, s1, 16)
  v128.store(sum, s2, 32)
}

/** Adds the multiple of the modulus that turns the lowest three digits into zeros. */
function reduce(sum: usize, high: v128, both: v128): void {
  const n0 = v128.load(modulus), n1 = v128.load(modulus, 16), n2 = v128.load(modulus, 32)

  const s0 = v128.load(sum)
  const q0 = quotient(s0)
  const h00 = highHalf(q0, n0, high), h01 = highHalf(q0, n1, high), h02 = highHalf(q0, n2, high)

  let s1 = add(v128.load(sum, 16), above(add(s0, lowHalf(q0, n0, h00, both))))
  s1 = add(add(s1, h00), lowHalf(q0, n1, h01, both))
  const q1 = quotient(s1)
  const h10 = highHalf(q1, n0, high), h11 = highHalf(q1, n1, high), h12 = highHalf(q1, n2, high)

  let s2 = add(v128.load(sum, 32), above(add(s1, lowHalf(q1, n0, h10, both))))
  s2 = add(add(s2, add(h01, h10)), add(lowHalf(q0, n2, h02, both), lowHalf(q1, n1, h11, both)))
  const q2 = quotient(s2)
  const h20 = highHalf(q2, n0, high), h21 = highHalf(q2, n1, high), h22 = highHalf(q2, n2, high)

  let s3 = add(v128.load(sum, 48), above(add(s2, lowHalf(q2, n0, h20, both))))
  s3 = add(add(s3, add(h02, add(h11, h20))), add(lowHalf(q1, n2, h12, both), lowHalf(q2, n1, h21, both)))
  v128.store(sum, s3, 48)
  v128.store(sum, add(v128.load(sum, 64), add(add(h12, h21), lowHalf(q2, n2, h22, both))), 64)
  v128.store(sum, add(v128.load(sum, 80), h22), 80)
  addRow(sum + THREE, q0, q1, q2, modulus + THREE, modulus + NUMBER, high, both)
}

/** Turns the upper column sums into digits. */
function carry(result: usize): void {
  let rest = i64x2.splat(0)
  for (let i = 0; i < NUMBER; i += DIGIT) {
    rest = add(v128.load(sums + NUMBER + i), rest)
    v128.store(result + i, digit(rest))
    rest = above(rest)
  }
}

@inline function highHalf(x: v128, y: v128, high: v128): v128 {
  return f64x2.relaxed_madd(x, y, high)
}

@inline function lowHalf(x: v128, y: v128, h: v128, both: v128): v128 {
  return f64x2.relaxed_madd(x, y, f64x2.sub(both, h))
}

@inline function add(x: v128, y: v128): v128 {
  return i64x2.add(x, y)
}

@inline function above(sum: v128): v128 {
  return i64x2.shr_u(sum, <i32>BITS)
}

@inline function digit(sum: v128): v128 {
  return f64x2.sub(v128.or(v128.and(sum, i64x2.splat(MASK)), f64x2.splat(INTEGER)), f64x2.splat(INTEGER))
}

/** One low half is still to come in this column, and its constant is already in the bias. */
@inline function quotient(sum: v128): v128 {
  return digit(i64x2.mul(add(sum, i64x2.splat(reinterpret<i64>(LOW))), inverse))
}

function setUpBias(): void {
  v128.store(constants, f64x2.splat(HIGH))
  v128.store(constants, f64x2.splat(HIGH + LOW), 16)
  v128.store(unit, f64x2.splat(1))
  for (let i = 0; i < DIGITS; i++) {
    for (let j = 0; j < DIGITS; j++) {
      takeOut(productBias, i + j, 2)
      takeOut(squareBias, i + j, j / 3 >= i / 3 ? 2 : 1)
    }
  }
  // Low halves can be negative: each column borrows enough from the next to keep its sum positive.
  for (let column = 0; column < 2 * DIGITS - 1; column++) {
    borrow(productBias, column)
    borrow(squareBias, column)
  }
}

function takeOut(bias: usize, column: i32, times: i64): void {
  change(bias, column, -times * reinterpret<i64>(LOW))
  change(bias, column + 1, -times * reinterpret<i64>(HIGH))
}

function borrow(bias: usize, column: i32): void {
  change(bias, column, 1 << 57)
  change(bias, column + 1, -1 << 6)
}

function change(bias: usize, column: i32, by: i64): void {
  const at = bias + column * DIGIT
  v128.store(at, add(v128.load(at), i64x2.splat(by)))
}
