import type { Packed } from '#app/base/packing.ts'
import type { ThreadMessage } from '#app/base/thread.ts'

/** The one message that a compute worker gets. */
export interface Order {
  task: Packed
  session: Packed
  /** Where the task asked for it. */
  database?: MessagePort
}

export type Answer = { result: Packed } | { error: string }

/** What this side needs of a worker; it must answer an order with one `Answer`. */
export interface ComputeWorker {
  onmessage: ((event: MessageEvent<Answer | ThreadMessage>) => void) | null
  onerror: ((event: ErrorEvent) => void) | null
  postMessage(order: Order, transfer: Transferable[]): void
  terminate(): void
}
