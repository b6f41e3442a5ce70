import type { JsonMap } from '#app/base/json.ts'

/** For values without which a record from the server makes no sense. */
export function required<T>(json: JsonMap, key: string, read: (value: unknown) => T | undefined): T {
  const value = read(json[key])
  if (value === undefined) throw new TypeError(`"${key}" is missing or of the wrong kind`)
  return value
}
