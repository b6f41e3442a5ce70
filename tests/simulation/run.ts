import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'

interface Run {
  first?: number
  count: number
  /** Hears of each failing seed, with its story. */
  hear(failure: string): void
}

/** Runs so many seeds, or the one that SEED names, on half of the processors. */
export async function runSeeds({ first = 1, count, hear }: Run) {
  const one = Number(process.env.SEED)
  const [start, end] = one ? [one, one + 1] : [first, first + count]
  const processes = one ? 1 : Math.ceil(availableParallelism() / 2)
  const runs = Array.from({ length: processes }, (_, index) => runProcess([start + index, end, processes], hear))
  await Promise.all(runs)
}

async function runProcess(values: number[], hear: Run['hear']) {
  const script = join(import.meta.dirname, 'seeds.ts')
  const child = spawn('node_modules/.bin/node', [script, ...values.map(String)], { stdio: ['ignore', 'pipe', 'inherit', 'ipc'] })
  child.stdout!.setEncoding('utf8').on('data', hear)
  const [code] = await once(child, 'close')
  if (code !== 0) hear(`The simulation broke off (${code})`)
}
