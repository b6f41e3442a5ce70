import type { QueryData, Selection } from './query.ts'
import type { RowValues } from './row-values.ts'

/** What one commit did to one collection. */
export interface Change {
  collection: string
  /** Rows that were added or changed. */
  put: number[]
  removed: number[]
  /** The name of the thread that asked for it. */
  origin: string
}

export interface CommittedChange extends Change {
  /** The rows themselves, where they are few. */
  rows?: RowValues[]
}

export interface Commit {
  silent: boolean
  changes: CommittedChange[]
}

export type Request = { id: number } & (
  | { read: QueryData; selection: Selection }
  | { run: string; args: unknown; silent: boolean }
  | { reserveIds: number }
)

export type ToDatabase = Request | { hello: string } | { connect: Port } | { goodbye: true }

export type FromDatabase =
  | { id: number; result: unknown; commit?: Commit }
  | { id: number; error: string; name: string }
  | { commit: Commit }

/** What both ends need of a MessagePort. */
export interface Port {
  onmessage: ((event: MessageEvent) => void) | null
  postMessage(message: unknown, transfer?: Transferable[]): void
  close(): void
}
