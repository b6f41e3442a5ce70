/*
 * Measures statistics over many records and then the scrolling of a large gallery, each on a phone
 * of its own. The statistics run straight from the sources and are judged by their ratio to bare
 * statements, while a frame loop watches how long the page stands still. The gallery is filled
 * beforehand and scrolled in the app itself. The two functions handed to the page can use just
 * their arguments and what the browser offers, nothing from this module.
 */
import { press } from '#tests/journeys/entrance.ts'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import type { Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'

type Life = typeof import('./page/fill-life.ts')

/** What a calendar's whole time comes to, and all of its pictures under a thumb. */
export const measure = async (records = 100_000, pictures = 20_000): Promise<Figure[]> => [
  ...(await measureCounts(records)),
  { name: `longest frame while ${pictures} pictures are scrolled`, unit: 'ms', value: await scrollGallery(pictures), goal: 50 },
]

async function measureCounts(count: number): Promise<Figure[]> {
  const { page } = await openPhone(sources)
  const life = await loadModule<Life>(page, '/tests/bench/page/fill-life.ts')
  await life.evaluate(({ fillLife }, count) => fillLife(count), count)
  const { value, baseline, frame } = await life.evaluate(timesOf, 11)
  await page.close()
  return [
    { name: `statistics of ${count} records, not the bare statements`, unit: 'ms', value, baseline, goal: 2 },
    { name: 'longest frame meanwhile', unit: 'ms', value: frame, goal: 50 },
  ]
}

/** Median milliseconds of both ways, taken in turns. */
async function timesOf({ lookBack, ask }: Life, rounds: number) {
  // The first list belongs to the app's way, the second to the bare statements, in the order of
  // the pair below.
  const times: [number[], number[]] = [[], []]
  let [frame, isCounting, last] = [0, true, performance.now()]
  // Runs beside the timing: a task that blocks the page for 80 ms shows up as a gap of at least
  // that between two frames.
  requestAnimationFrame(function next(now) {
    frame = Math.max(frame, now - last)
    last = now
    if (isCounting) requestAnimationFrame(next)
  })
  for (let round = 0; round < rounds; round++) {
    // Taking turns within a round lets a slow spell of the machine weigh on both ways alike, so
    // their ratio stays steady.
    for (const [index, way] of [lookBack, ask].entries()) {
      const start = performance.now()
      await way()
      times[index]!.push(performance.now() - start)
    }
  }
  // Ends the frame loop, which would otherwise ask for frames for as long as the page lives.
  isCounting = false
  const [value, baseline] = times.map((all) => all.sort((one, other) => one - other)[rounds >> 1]!)
  return { value: value!, baseline: baseline!, frame }
}

/** On a phone half as fast as this machine. */
async function scrollGallery(count: number) {
  const phone = await openFilledPhone(`import('/tests/bench/page/fill-life.ts').then((page) => page.fillGallery(${count}))`)
  const { page } = phone
  await press(phone, '光阴')
  await page.getByRole('tab', { name: '照片' }).click()
  await press(phone, '列表')
  await page.locator('.waterfall [role=listitem]').first().waitFor()
  await page.waitForTimeout(1000)
  await slowDown(page, 2)
  return page.evaluate(scroll)
}

/** As the strongest flicks of a thumb move it, for ten seconds. */
async function scroll() {
  const list = document.querySelector('.waterfall')!
  const nextFrame = () => new Promise<number>((done) => requestAnimationFrame(done))
  let longest = 0
  let last = await nextFrame()
  // At sixty frames a second 600 frames are ten seconds, and 130 pixels each make 78,000 in all.
  for (let frame = 0; frame < 600; frame++) {
    list.scrollBy({ top: 130, behavior: 'instant' })
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}
