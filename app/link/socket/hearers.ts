import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'

type Hear = (event: never) => unknown

/** Who wants to hear what comes under a key. One that fails doesn't keep the others from hearing. */
export class Hearers<Key> {
  private readonly hearers = new Map<Key, Set<Hear>>()

  add(key: Key, hear: Hear): Cancel {
    const others = this.hearers.get(key) ?? new Set()
    this.hearers.set(key, others.add(hear))
    return () => {
      others.delete(hear)
      if (!others.size && this.hearers.get(key) === others) this.hearers.delete(key)
    }
  }

  keys() {
    return [...this.hearers.keys()]
  }

  tell(key: Key, event: unknown) {
    for (const hear of [...(this.hearers.get(key) ?? [])]) void deliver(hear, event)
  }
}

async function deliver(hear: Hear, event: unknown) {
  try {
    await hear(event as never)
  } catch (error) {
    debugLog('A message could not be handled', { error, tag: 'socket' })
  }
}
