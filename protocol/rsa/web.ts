import type { Bytes } from '../bytes.ts'
import { join, pieces } from '../bytes.ts'
import { readPrivateKey, readPublicKey } from '../keys.ts'
import { BLOCK } from '../padding.ts'
import { CipherWorker } from './cipher-worker.ts'
import type { Job } from './worker.ts'

const MOST_WORKERS = Math.min(Math.max(navigator.hardwareConcurrency - 1, 1), 6)
/** What is worth a further worker; a private key takes ten times as long. */
const FEWEST_BLOCKS = { public: 64, private: 4 }

const workers = new Set<CipherWorker>()

export function applyPublicKey(blocks: Bytes, pem: string) {
  readPublicKey(pem)
  return spread(blocks, { kind: 'public', pem })
}

export function applyPrivateKey(blocks: Bytes, pem: string) {
  readPrivateKey(pem)
  return spread(blocks, { kind: 'private', pem })
}

async function spread(blocks: Bytes, job: Omit<Job, 'blocks'>) {
  const share = Math.max(FEWEST_BLOCKS[job.kind], 2 * Math.ceil(blocks.length / BLOCK / MOST_WORKERS / 2))
  const parts = [...pieces(blocks, share * BLOCK)]
  return join(await Promise.all(parts.map((part) => leastBusy().run({ ...job, blocks: part }))))
}

function leastBusy() {
  const [first] = [...workers].sort((a, b) => a.jobs - b.jobs)
  return first && (!first.jobs || workers.size === MOST_WORKERS) ? first : start()
}

function start() {
  const worker = new CipherWorker(() => workers.delete(worker))
  workers.add(worker)
  return worker
}
