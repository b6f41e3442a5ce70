/*
 * Keeps count of running requests from the start and end events on the event bus, until dispose
 * ends the listening.
 */
import { eventBus } from '#app/base/events.ts'
import type { Disposable } from '#app/base/lifetime.ts'
import { NetworkStatusEvent, NetworkStatusEventType } from '#app/data/app-events/network-status-event.ts'
import { observe } from '#app/store/row.ts'

/** Whether any page asks the server for something. */
export class NetworkBusy implements Disposable {
  readonly dispose: () => void
  private running = 0

  constructor() {
    const busy = observe(this)
    // Counts on the observed object, the same one that callers receive from the constructor.
    this.dispose = eventBus.on(NetworkStatusEvent, ({ type }) => busy.count(type))
    return busy
  }

  get isBusy() {
    return this.running > 0
  }

  private count(type: NetworkStatusEventType) {
    if (type === NetworkStatusEventType.start) this.running++
    // An end whose start wasn't heard must not push the count below zero, or the next request
    // would go unnoticed.
    if (type === NetworkStatusEventType.end) this.running = Math.max(0, this.running - 1)
  }
}
