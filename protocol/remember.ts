const mostKept = 500

/** Keeps what `make` gave for the last keys, so that each is parsed once. */
export function remember<T>(make: (key: string) => T) {
  const made = new Map<string, T>()
  return (key: string) => {
    const value = made.get(key) ?? make(key)
    made.delete(key)
    made.set(key, value)
    if (made.size > mostKept) made.delete(made.keys().next().value!)
    return value
  }
}
