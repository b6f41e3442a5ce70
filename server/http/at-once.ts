/** Gives what runs its works in their order, at most so many at the same time. */
export function atOnce(most: number) {
  const waiting: (() => void)[] = []
  let running = 0
  return async <T>(work: () => Promise<T>) => {
    if (running < most) running++
    else await new Promise<void>((goOn) => waiting.push(goOn))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}

/** The works of each user one after the other: so nobody waits behind all that another one sends. */
export function oneOfEach() {
  const users = new Map<number, ReturnType<typeof atOnce>>()
  return <T>(userId: number, work: () => Promise<T>) => users.getOrInsertComputed(userId, () => atOnce(1))(work)
}
