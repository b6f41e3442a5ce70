const keys = new WeakMap<object, number>()
let last = 0

/** Tells rows apart by what they are: a stored row is one object wherever it is shown. */
export function identityOf(row: object) {
  const known = keys.get(row)
  if (known) return known
  keys.set(row, ++last)
  return last
}
