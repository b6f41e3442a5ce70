import type { JsonMap } from '#app/base/json.ts'
import type { ThreadMessage } from '#app/base/thread.ts'
import type { UploadIsolateMessageType } from './upload-isolate-message.ts'

/** What the page tells the worker; the session and the way to the database come first. */
export type SyncOrder = { session: JsonMap; database?: MessagePort } | { command: UploadIsolateMessageType }

/** What the page needs of the worker. */
export interface SyncWorker {
  onmessage: ((event: MessageEvent<ThreadMessage>) => void) | null
  onerror: ((event: ErrorEvent) => void) | null
  postMessage(order: SyncOrder, transfer: Transferable[]): void
  terminate(): void
}

let make = (): SyncWorker =>
  new Worker(new URL('./worker.ts', import.meta.url), { type: 'module', name: 'UploadSpawn' })

export const makeSyncWorker = () => make()

/** The simulation runs the worker's code in its own way. */
export function setSyncWorker(other: typeof make) {
  make = other
}
