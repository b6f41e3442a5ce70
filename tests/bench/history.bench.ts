/*
 * Times how much longer the app takes to read a month of history and a year of statistics than
 * bare statements do for the same rows. The page loads a module from the sources, fills its
 * database once through it, and keeps a handle on it. The names in the table then pick the
 * functions to time on that handle. The figure is the difference of two medians, not their ratio.
 */
import type { JSHandle } from 'playwright-core'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import type { Figure } from './figure.ts'

type History = typeof import('./page/fill-history.ts')

const rounds = 15
const pages = [
  ['a month of history', 'readMonth', 'askMonth'],
  ['a year of statistics', 'readYear', 'askYear'],
] as const

/** What was entered into forms as its pages read it, beside the bare statements that find the same rows. */
export async function measure(count = 100_000): Promise<Figure[]> {
  const { page } = await openPhone(sources)
  const history = await loadModule<History>(page, '/tests/bench/page/fill-history.ts')
  await history.evaluate(({ fillYear }, count) => fillYear(count), count)
  const figures: Figure[] = []
  for (const [name, read, ask] of pages) {
    const value = (await timeOf(history, read)) - (await timeOf(history, ask))
    figures.push({ name: `${name} over ${count} records, longer than the bare statement`, unit: 'ms', value, goal: 100 })
  }
  return figures
}

/** Median milliseconds. */
const timeOf = (history: JSHandle<History>, name: (typeof pages)[number][1 | 2]) =>
  history.evaluate(
    async (module, { name, rounds }) => {
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        const start = performance.now()
        await module[name]()
        times.push(performance.now() - start)
      }
      // Of 15 sorted times the index is 7, the true middle because the number of rounds is odd.
      return times.sort((one, other) => one - other)[rounds >> 1]!
    },
    { name, rounds },
  )
