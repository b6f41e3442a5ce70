/*
 * Tries seeds 1 to 24, or just the one in SEED, and expects no failure text.
 */
import { expect, test } from 'vitest'
import { runSeeds } from './run.ts'

test('whatever happens, all phones end up with the same, and nobody has lost a word', async () => {
  const failures: string[] = []
  await runSeeds({ count: 24, hear: (failure) => failures.push(failure) })
  expect(failures.join('')).toBe('')
})
