interface Opened {
  close(): Promise<void>
  /** Says what a failed test can't show itself. */
  explain?(test: string): Promise<void>
}

const scopes: Opened[][] = [[]]
const faults: Error[] = []

/** Closes a thing after the test that opened it, or after the file when it was opened outside a test. */
export function closeLater<T extends Opened>(thing: T) {
  scopes.at(-1)!.push(thing)
  return thing
}

/** Fails the running test, or the file. */
export const addFault = (error: Error) => void faults.push(error)

export const openScope = () => void scopes.push([])

export async function explainAll(test: string) {
  for (const thing of scopes.flat()) await thing.explain?.(test)
}

export async function closeScope() {
  const things = scopes.length > 1 ? scopes.pop()! : scopes[0]!.splice(0)
  for (const thing of things.reverse()) await thing.close()
  const [fault] = faults.splice(0)
  if (fault) throw fault
}
