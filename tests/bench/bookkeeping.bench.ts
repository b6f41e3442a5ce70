import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import type { Figure } from './figure.ts'

type AccountBook = typeof import('./page/fill-account-book.ts')

const rounds = 31

/** A year as the page of analysis adds it up, beside the bare statements of the same sums. */
export async function measure(count = 10_000): Promise<Figure[]> {
  const { page } = await openPhone(sources)
  const book = await loadModule<AccountBook>(page, '/tests/bench/page/fill-account-book.ts')
  await book.evaluate(({ fillAccountBook }, count) => fillAccountBook(count), count)
  const [value, baseline] = await book.evaluate(timesOf, rounds)
  return [{ name: `a year of ${count} entries analysed, not the bare statements`, unit: 'ms', value: value!, baseline, goal: 2 }]
}

/** Median milliseconds of both ways, taken in turns. */
async function timesOf({ analyse, ask }: AccountBook, rounds: number) {
  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < rounds; round++) {
    for (const [index, way] of [analyse, ask].entries()) {
      const start = performance.now()
      await way()
      times[index]!.push(performance.now() - start)
    }
  }
  return times.map((all) => all.sort((one, other) => one - other)[rounds >> 1]!)
}
