/*
 * Connects `serveCompute` to the parent's port by wrapping Node's bare messages in the
 * `MessageEvent` that a page's worker would get.
 */
import { parentPort } from 'node:worker_threads'
import type { Order } from '../messages.ts'
import { serveCompute } from '../serve.ts'
import './tasks.ts'

const scope = {
  onmessage: null as ((event: MessageEvent<Order>) => void) | null,
  postMessage: (message: unknown) => parentPort!.postMessage(message),
}
serveCompute(scope)
parentPort!.on('message', (data: Order) => scope.onmessage?.(new MessageEvent('message', { data })))
