/*
 * Opens a page, loads the store's test module there and runs fill, readDays and writeBeside inside
 * it. Playwright sends these functions as text, so they can use nothing from the scope of this
 * module; what they need comes in as arguments. fill goes first because readDays reads its rows.
 */
import type { JSHandle } from 'playwright-core'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import type { Figure } from './figure.ts'

type Store = typeof import('#app/store/testing/page/page.ts')

/** Compares the object database with the bare statement and its message, on the same rows in the same browser. */
export async function measure(rowCount = 100_000): Promise<Figure[]> {
  const { page } = await openPhone(sources)
  const store: JSHandle<Store> = await loadModule(page, '/app/store/testing/page/page.ts')
  await store.evaluate(fill, rowCount)
  const [live, bare] = await store.evaluate(readDays)
  const longestFrame = await store.evaluate(writeBeside)
  return [
    { name: 'a day as live objects, not the bare statement', unit: 'ms', value: live!, baseline: bare!, goal: 2 },
    { name: 'longest frame while a worker writes 5,000 rows', unit: 'ms', value: longestFrame, goal: 50 },
  ]
}

async function fill({ opened, startWriter, askBare }: Store, rowCount: number) {
  await opened
  await startWriter(0, rowCount, 500)
  await askBare({ fill: rowCount })
}

/** Median milliseconds of both ways, taken in turns. */
async function readDays({ diaries, askBare }: Store) {
  const bareSql = 'SELECT * FROM "Diary" WHERE calendar = ? AND date BETWEEN ? AND ? ORDER BY date DESC'
  const times: [number[], number[]] = [[], []]
  for (let day = 0; day < 1000; day++) {
    // Date.UTC carries surplus days into the next month: day 31 is 2020-02-01, and day 999 is
    // 2022-09-26.
    const date = new Date(Date.UTC(2020, 0, 1 + day)).toISOString().slice(0, 10)
    const bounds = [`${date} 00:00:00.000000`, `${date} 23:59:59.999999`] as const
    const ways = [
      () => diaries.where({ calendar: 1 }, (row) => row.date.between(...bounds)).sort('-date').find(),
      () => askBare({ sql: bareSql, values: [1, ...bounds] }),
    ]
    // Taking turns on each day spreads whatever else slows the browser over both ways.
    for (const [index, ask] of ways.entries()) {
      const start = performance.now()
      await ask()
      times[index]!.push(performance.now() - start)
    }
  }
  // Numbers need the comparator, as sort would otherwise order them as text. Of 1,000 times this
  // takes the 501st.
  return times.map((all) => all.sort((a, b) => a - b)[all.length / 2]!)
}

async function writeBeside({ startWriter }: Store) {
  let isWriting = true
  let longest = 0
  let last = performance.now()
  // Each callback measures the gap since the one before, so work that blocks the page shows as a
  // long frame. It asks for another only while the worker writes, and so ends by itself.
  requestAnimationFrame(function frame(now) {
    longest = Math.max(longest, now - last)
    last = now
    if (isWriting) requestAnimationFrame(frame)
  })
  await startWriter(1_000_000, 5000, 100)
  isWriting = false
  return longest
}
