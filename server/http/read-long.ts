import { fileURLToPath } from 'node:url'
import { Piscina } from 'piscina'
import { texts } from '../limits.ts'
import { oneOfEach } from './at-once.ts'
import read, { type Job, type Reader, type Result } from './long-reader.ts'

const threads = new Piscina({
  filename: fileURLToPath(new URL('./long-reader.ts', import.meta.url)),
  minThreads: 0,
  maxThreads: 2,
  idleTimeout: 600_000,
})

const inTurn = oneOfEach()

/** Nobody is served while a text is read, and one of millions of lists or names takes many seconds: a long one is read elsewhere. */
export async function readLong<Name extends Reader>(userId: number, ...job: Job<Name>): Promise<Result<Name>> {
  return job[1].length <= texts.short ? read(job) : inTurn(userId, () => threads.run(job))
}
