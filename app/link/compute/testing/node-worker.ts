/*
 * Adapts Node's worker thread, which emits events, to the handler properties that `compute` sets,
 * so that tests can cross a real thread boundary.
 */
import { Worker } from 'node:worker_threads'
import type { ComputeWorker, Order } from '../messages.ts'

/** A real thread of Node behind the interface of the page's workers. */
export class NodeWorker implements ComputeWorker {
  onmessage: ComputeWorker['onmessage'] = null
  onerror: ComputeWorker['onerror'] = null
  private worker = new Worker(new URL('./worker.ts', import.meta.url))

  constructor() {
    this.worker.on('message', (data) => this.onmessage?.(new MessageEvent('message', { data })))
    // This also fires after a normal `terminate`, but by then the promise in `compute` is settled
    // and the rejection has no effect.
    this.worker.on('exit', () => this.onerror?.({ message: 'The worker ended' } as ErrorEvent))
  }

  postMessage(order: Order, transfer: MessagePort[]) {
    this.worker.postMessage(order, transfer as never)
  }

  terminate() {
    void this.worker.terminate()
  }
}
