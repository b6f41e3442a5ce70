import type { Cancel } from '#app/base/lifetime.ts'

type Change<T> = T extends object ? Partial<T> : T

/** Journeys put an object here before the app starts; every state then joins it under its name. */
const journey = (globalThis as { phone?: Record<string, unknown> }).phone

/** Offers a part of the phone to journeys through the whole app, which can't import it. */
export function showJourney(name: string, part: unknown) {
  if (journey) journey[name] = part
}

/**
 * What only the phone, or this machine in its place, decides. Its events call `set`, and so do tests
 * and the demo: `lifecycle.set('paused')`, `biometrics.standIn.set({ enrolled: ['face'] })`.
 */
export class PhoneState<T> {
  value: T
  private hearers = new Set<(value: T) => void>()

  constructor(name: string, value: T) {
    this.value = value
    showJourney(name, this)
  }

  set(change: Change<T>) {
    const next = (isObject(change) ? { ...this.value, ...change } : change) as T
    if (Object.is(next, this.value)) return
    this.value = next
    for (const hear of [...this.hearers]) hear(next)
  }

  onChange(hear: (value: T) => void): Cancel {
    this.hearers.add(hear)
    return () => this.hearers.delete(hear)
  }
}

const isObject = (value: unknown) => typeof value === 'object' && value !== null
