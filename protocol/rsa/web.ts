/*
 * Spreads RSA work over a small set of web workers and joins the parts in their old order. Workers
 * are started only when those at hand are busy, and leave the set when they end.
 */
import { type Bytes, join, pieces } from '../bytes.ts'
import { readPrivateKey, readPublicKey } from '../keys.ts'
import { blockLength } from '../padding.ts'
import { CipherWorker } from './cipher-worker.ts'
import type { Job } from './worker.ts'

const mostWorkers = Math.min(Math.max(navigator.hardwareConcurrency - 1, 1), 6)
/** What is worth a further worker; a private key takes ten times as long. */
const fewestBlocks = { public: 64, private: 4 }

const workers = new Set<CipherWorker>()

export function applyPublicKey(blocks: Bytes, pem: string) {
  // If reading the key throws, the caller gets it here; thrown inside a worker it would end that
  // worker and fail its other jobs too.
  readPublicKey(pem)
  return spread(blocks, { kind: 'public', pem })
}

export function applyPrivateKey(blocks: Bytes, pem: string) {
  readPrivateKey(pem)
  return spread(blocks, { kind: 'private', pem })
}

async function spread(blocks: Bytes, job: Omit<Job, 'blocks'>) {
  // Shares are even, so that only the last part can leave a pair half empty: 40 private blocks on
  // 6 workers give 2 * ceil(3.33) = 8 blocks each, in 5 parts.
  const share = Math.max(fewestBlocks[job.kind], 2 * Math.ceil(blocks.length / blockLength / mostWorkers / 2))
  const parts = [...pieces(blocks, share * blockLength)]
  return join(await Promise.all(parts.map((part) => leastBusy().run({ ...job, blocks: part }))))
}

function leastBusy() {
  const [first] = [...workers].sort((a, b) => a.jobs - b.jobs)
  return first && (!first.jobs || workers.size === mostWorkers) ? first : start()
}

function start() {
  const worker = new CipherWorker(() => workers.delete(worker))
  workers.add(worker)
  return worker
}
