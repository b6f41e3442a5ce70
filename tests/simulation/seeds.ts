// Started by run.ts: runs seed after seed, so many apart, and prints each failure.
import { simulate } from './simulate.ts'

const [first, end, step] = process.argv.slice(2).map(Number) as [number, number, number]
process.on('disconnect', () => process.exit())

for (let seed = first; seed < end; seed += step) {
  const faults = await simulate(seed)
  if (faults.length) console.log(`SEED=${seed}\n${faults.join('\n')}\n`)
}
process.exit()
