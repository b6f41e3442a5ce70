import { fileURLToPath } from 'node:url'
import { Piscina } from 'piscina'
import type { Bytes } from '#protocol/bytes.ts'
import { texts } from '../limits.ts'
import { oneOfEach } from './at-once.ts'
import read, { type Reader, type Result } from './long-reader.ts'

const threads = new Piscina({
  filename: fileURLToPath(new URL('./long-reader.ts', import.meta.url)),
  minThreads: 0,
  maxThreads: 2,
  idleTimeout: 600_000,
})

const inTurn = oneOfEach()

/** Nobody is served while a text is read, and one of millions of lists or names takes many seconds: a long one is read elsewhere. */
export async function readLong<Name extends Reader>(userId: number, name: Name, sent: Bytes): Promise<Result<Name>> {
  if (sent.length <= texts.short) return read({ name, sent })
  // The bytes go over to the thread: a copy of them would take longer than all that is done here.
  const goesOver = { transferList: [sent.buffer] as never }
  return inTurn(userId, () => threads.run({ name, sent }, goesOver))
}
