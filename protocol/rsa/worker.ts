/*
 * Runs inside the web worker and answers each job before it takes the next, which keeps the
 * answers in the order CipherWorker counts on.
 */
import type { Bytes } from '../bytes.ts'
import { raisePrivate, raisePublic } from './raise.ts'

export interface Job {
  kind: 'public' | 'private'
  blocks: Bytes
  pem: string
}

addEventListener('message', ({ data }: MessageEvent<Job>) => postMessage(raised(data)))

const raised = ({ kind, blocks, pem }: Job) => (kind === 'public' ? raisePublic : raisePrivate)(blocks, pem)
