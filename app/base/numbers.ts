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

/** One decimal, and none for a whole number. */
export const toTrimmedString = (value: number) => value.toFixed(1).replace('.0', '')

export const toPadLeft = (value: number) => String(value).padStart(2, '0')
