/** Ends what the call that returned it has begun. Calling it again does nothing. */
export type Cancel = () => void

export interface Disposable {
  dispose(): void
}

/** Collects what was opened, so that one `close` ends all of it in the order of opening. */
export class Lifetime implements Disposable {
  private opened: (Cancel | Disposable)[] = []

  own<T extends Cancel | Disposable>(thing: T): T {
    this.opened.push(thing)
    return thing
  }

  close() {
    const opened = this.opened
    this.opened = []
    for (const thing of opened) end(thing)
  }

  dispose() {
    this.close()
  }
}

export function end(thing: Cancel | Disposable) {
  if (typeof thing === 'function') thing()
  else thing.dispose()
}
