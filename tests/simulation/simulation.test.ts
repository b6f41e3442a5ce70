import { expect, test } from 'vitest'
import { runSeeds } from './run.ts'

test('whatever happens, all phones end up with the same, and nobody has lost a word', { timeout: 90_000 }, async () => {
  const failures: string[] = []
  await runSeeds({ seconds: 25, hear: (failure) => failures.push(failure) })
  expect(failures.join('')).toBe('')
})
