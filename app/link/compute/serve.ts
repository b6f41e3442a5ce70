/*
 * Turns a worker's scope into a server for a single task: an order comes in, session and database
 * are set up, the task runs, and its result or error goes back.
 */
import type { JsonMap } from '#app/base/json.ts'
import { unpack } from '#app/base/packing.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { enterWorker, type ThreadMessage } from '#app/base/thread.ts'
import { openStorePort } from '#app/store/open.ts'
import type { Store } from '#app/store/store.ts'
import { answer } from './answer.ts'
import type { Answer, Order } from './messages.ts'
import { restoreSession } from './session-copy.ts'

const name = 'qn_compute_spawn'

interface Scope {
  onmessage: ((event: MessageEvent<Order>) => void) | null
  postMessage(message: Answer | ThreadMessage): void
}

let store: Store | undefined

/** The whole life of a compute worker: one order, one answer. Its script imports every task's class. */
export function serveCompute(scope: Scope) {
  enterWorker(name, scope)
  scope.onmessage = async ({ data }) => {
    // `prepare` is handed over as a promise, not awaited here, so that its failure also becomes an
    // answer instead of leaving the caller waiting.
    const reply = await answer(data.task, prepare(data))
    // The store closes before the reply leaves, because `compute` terminates the worker once it
    // has the answer.
    store?.close()
    scope.postMessage(reply)
  }
}

async function prepare({ session, database }: Order) {
  await temporalReady
  restoreSession(unpack(session) as JsonMap)
  if (database) store = await openStorePort(database, name)
}
