import type { Addition } from './append-worker.ts'
import { AskedWorker } from './asked-worker.ts'

const worker = new AskedWorker<Addition>(
  () => new Worker(new URL('./append-worker.ts', import.meta.url), { type: 'module', name: 'append' }),
)

/** A page could only write a copy of the whole file: a worker adds to the file itself. Answers with its new size. */
export const appendTo = (file: FileSystemFileHandle, content: Blob) => worker.ask<number>({ file, content })
