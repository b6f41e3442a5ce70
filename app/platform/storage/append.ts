import type { Addition } from './append-worker.ts'
import { AskedWorker } from '../asked-worker.ts'

const worker = new AskedWorker<Addition>(
  () => new Worker(new URL('./append-worker.ts', import.meta.url), { type: 'module', name: 'append' }),
)

/** A page could only write a copy of the whole file: a worker adds to the file itself. */
export const appendTo = (addition: Addition) => worker.ask<void>(addition)
