import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { Piscina } from 'piscina'
import { type Bytes, join, pieces } from '../bytes.ts'
import { blockLength } from '../padding.ts'
import raise, { type Job } from './blocks.ts'

/** Blocks for one thread, some milliseconds of work. Less is done at once. */
const share = { public: 128, private: 8 }

const mostThreads = Math.max(availableParallelism() - 1, 1)

const threads = new Piscina<Job, Bytes>({
  filename: fileURLToPath(new URL('./blocks.ts', import.meta.url)),
  minThreads: 0,
  maxThreads: mostThreads,
  idleTimeout: 600_000,
})

export const applyPublicKey = (blocks: Bytes, pem: string) => spread({ kind: 'public', blocks, pem })

export const applyPrivateKey = (blocks: Bytes, pem: string) => spread({ kind: 'private', blocks, pem })

async function spread({ kind, blocks, pem }: Job) {
  const parts = [...pieces(blocks, share[kind] * blockLength)]
  if (parts.length < 2) return raise({ kind, blocks, pem })
  const left = parts.entries()
  // Only a copy travels without all the others, whose buffer it shares.
  const raiseNext = async () => {
    for (const [index, part] of left) parts[index] = await threads.run({ kind, blocks: part.slice(), pem })
  }
  // One part for each thread, then the next: other messages get their turn in between.
  await Promise.all(Array.from({ length: mostThreads }, raiseNext))
  return join(parts)
}
