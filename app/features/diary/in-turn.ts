let last: Promise<unknown> = Promise.resolve()

/** One after another, also for pages that are closed by now: who looks for a day's entry finds what was just written. */
export function inTurn<T>(work: () => Promise<T>) {
  const done = last.then(work)
  last = done.catch(() => {})
  return done
}

/** All that was begun is stored and looked up. */
export const settled = () => inTurn(async () => {})
