// Started by run.ts: runs seed after seed, so many apart, until the time is over, and prints each failure.
import { simulate } from './simulate.ts'

const [first, step, seconds] = process.argv.slice(2).map(Number) as [number, number, number]
process.on('disconnect', () => process.exit())
const end = performance.now() + seconds * 1000
let count = 0

for (let seed = first; count === 0 || performance.now() < end; seed += step, count++) {
  const faults = await simulate(seed)
  if (faults.length) console.log(`SEED=${seed}\n${faults.join('\n')}\n`)
}
process.exit()
