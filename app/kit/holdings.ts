import { end, type Cancel, type Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'

type Opened = Cancel | Disposable

/** What a controller has opened, by kind, in the order in which the kinds are released. */
export class Holdings {
  private readonly kinds = {
    disposables: [] as Opened[],
    childControllers: [] as Opened[],
    workers: [] as Opened[],
    subscriptions: [] as Opened[],
  }
  private isReleased = false

  /** A page may close while its start still waits; what that opens afterwards ends at once. */
  hold<T extends Opened>(kind: keyof Holdings['kinds'], thing: T): T {
    if (this.isReleased) end(thing)
    else this.kinds[kind].push(thing)
    return thing
  }

  /** Ends one thing before its time. */
  drop(thing: Opened) {
    this.kinds.disposables = this.kinds.disposables.filter((other) => other !== thing)
    end(thing)
  }

  release(first: Opened[]) {
    this.isReleased = true
    for (const thing of [first, ...Object.values(this.kinds)].flat()) tryToEnd(thing)
  }
}

/** One thing that fails to end must not keep the others open. */
function tryToEnd(thing: Opened) {
  try {
    end(thing)
  } catch (error) {
    debugLog('Could not release', { error, tag: 'BaseController' })
  }
}
