import { afterAll, afterEach, beforeEach } from 'vitest'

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

export function watchScopes() {
  beforeEach(() => void scopes.push([]))
  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') for (const thing of scopes.flat()) await thing.explain?.(task.name)
    await close(scopes.pop()!)
  })
  afterAll(() => close(scopes[0]!))
}

async function close(things: Opened[]) {
  for (const thing of things.splice(0).reverse()) await thing.close()
  const [fault] = faults.splice(0)
  if (fault) throw fault
}
