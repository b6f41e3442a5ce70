import type { Cancel } from './lifetime.ts'
import { debugLog } from './log.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type EventType<T> = abstract new (...args: any[]) => T

interface Listener {
  type: EventType<object>
  hear(event: object): unknown
}

/** Events are plain objects, chosen by class; a listener also hears subclasses. */
export class EventBus {
  private listeners = new Set<Listener>()

  /** Returns at once; the listeners of this moment hear the event afterwards, in firing order. */
  fire(event: object) {
    const hearers = [...this.listeners].filter(({ type }) => event instanceof type)
    queueMicrotask(() => {
      for (const listener of hearers) if (this.listeners.has(listener)) deliver(listener, event)
    })
  }

  on<T extends object>(type: EventType<T>, hear: (event: T) => unknown): Cancel {
    const listener = { type, hear } as Listener
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  once<T extends object>(type: EventType<T>, hear: (event: T) => unknown): Cancel {
    const cancel = this.on(type, (event) => {
      cancel()
      return hear(event)
    })
    return cancel
  }
}

async function deliver(listener: Listener, event: object) {
  try {
    await listener.hear(event)
  } catch (error) {
    debugLog('A listener failed', { error, tag: listener.type.name })
  }
}

/** The bus of this thread. */
export const eventBus = new EventBus()
