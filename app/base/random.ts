const secureRandom = () => crypto.getRandomValues(new Uint32Array(1))[0]! / 2 ** 32

let current = secureRandom

/** A number in 0 ≤ x < 1. The only source of chance; the sync simulation seeds it. */
export const random = () => current()

export const between = (low: number, high: number) => low + (high - low) * current()

export const randomBelow = (limit: number) => Math.floor(random() * limit)

export function setRandom(source: () => number = secureRandom) {
  current = source
}
