/*
 * Begins at a random seed and prints failures as they come.
 */
import { runSeeds } from './run.ts'

const first = Math.floor(Math.random() * 1e9)
console.log(`Running seeds from ${first} on until stopped …`)
await runSeeds({ first, count: Infinity, hear: (failure) => process.stdout.write(failure) })
