import type { Packed } from '#app/base/packing.ts'
import { answer } from './answer.ts'
import type { ComputeWorker, Order } from './messages.ts'

/** Runs the task in this thread, on its session and database: for Node, where the page's workers don't exist. */
export class LocalWorker implements ComputeWorker {
  onmessage: ComputeWorker['onmessage'] = null
  onerror: ComputeWorker['onerror'] = null

  postMessage({ task }: Order) {
    void this.answer(task)
  }

  terminate() {
    this.onmessage = null
  }

  private async answer(task: Packed) {
    const data = await answer(task)
    this.onmessage?.(new MessageEvent('message', { data }))
  }
}
