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

/** The works of each user one after the other: so nobody waits behind all that another one sends. Strangers have their address. */
export function oneOfEach() {
  const lasts = new Map<number | string, Promise<void>>()
  return async <T>(user: number | string, work: () => Promise<T>) => {
    const { promise: own, resolve: end } = Promise.withResolvers<void>()
    const last = lasts.get(user)
    lasts.set(user, own)
    await last
    try {
      return await work()
    } finally {
      end()
      if (lasts.get(user) === own) lasts.delete(user)
    }
  }
}
