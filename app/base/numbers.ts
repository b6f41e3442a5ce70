const steps = [
  [1024 ** 3, 'g+'],
  [1024 ** 2, 'm+'],
  [1024, 'k+'],
] as const

/** 1023, 1.5k+, 2.0m+ */
export function toCompactString(count: number) {
  const [size, unit] = steps.find(([size]) => count >= size) ?? []
  return size ? `${(count / size).toFixed(1)}${unit}` : String(count)
}

// Each rounds first: what adds up to 4.999999 is 5.

/** One decimal, and none for a whole number. */
export const toTrimmedString = (value: number) => value.toFixed(1).replace('.0', '')

/** Two decimals, and none for a whole number. */
export const toTwoDecimals = (value: number) => value.toFixed(2).replace('.00', '')

/** As many decimals as the number has. */
export const toShortest = (value: number) => String(Number(value.toFixed(6)))

/** As many decimals as the number has, and one for a whole number. */
export const toDecimalText = (value: number) => toShortest(value).replace(/^-?\d+$/, '$&.0')

export const toPadLeft = (value: number) => String(value).padStart(2, '0')

export const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)
