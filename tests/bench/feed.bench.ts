import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { Core } from '#server/core.ts'
import { saveFile } from '#server/files/file-parts.ts'
import { openHome, press } from '#tests/journeys/entrance.ts'
import { startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'
import { fill } from './posts.bench.ts'
import { slowDown } from './slow-down.ts'

/** All posts of 心空 have come; then they pass, on a phone four times slower than this machine. */
export async function measure(count = 5000): Promise<Figure[]> {
  const system = await startSystem()
  await system.stop()
  fillServer(system.dataDir, count)
  await system.start()
  const phone = await openHome(system, { mobile: '13800000001' })
  const { page } = phone
  await press(phone, '心空')
  await press(phone, '切换排列方式')
  await page.evaluate(loadAll)
  const session = await slowDown(page)
  // Nobody loads so many at once: what that leaves isn't cleared away while he scrolls.
  await session.send('HeapProfiler.collectGarbage')
  const columns = await page.evaluate<number, Pass>(pass, { view: '.waterfall', step: { top: -130, behavior: 'instant' }, rest: 1 })

  await press(phone, '切换排列方式')
  await page.locator('.pager article').nth(2).waitFor()
  const cards = await page.evaluate<number, Pass>(pass, { view: '.pager', step: { left: 390, behavior: 'smooth' }, rest: 15 })
  return [
    // Four frames: the browser clears away, once in a while, what so many cards have used.
    { name: `longest frame while ${count} posts pass in two columns`, unit: 'ms', value: columns, goal: 67 },
    { name: `longest frame while ${count} posts pass one by one`, unit: 'ms', value: cards, goal: 50 },
    { name: 'time until a like is seen', unit: 'ms', value: await like(page), goal: 50 },
  ]
}

/** The posts show the pictures of the demo in turn. */
export function fillServer(dataDir: string, count: number) {
  const core = new Core({ database: join(dataDir, 'server.db') })
  const { server } = core
  fill(server, count)
  const pictures = globSync('scripts/demo/pictures/*.jpg')
  for (const [number, path] of pictures.entries()) saveFile(server, { userId: 1, number }, readFileSync(path))
  server.database.sql.run`UPDATE posts SET content = replace(content, '1-2.jpg', '1-' || CAST(id % ${pictures.length} AS INTEGER) || '.jpg')`
  core.close()
}

async function loadAll() {
  const view = document.querySelector('.waterfall')!
  while (!view.textContent!.includes('没有更多了')) {
    view.scrollTo({ top: view.scrollHeight, behavior: 'instant' })
    await new Promise(requestAnimationFrame)
  }
}

interface Pass {
  view: string
  step: ScrollToOptions
  /** The number of frames between two pushes. */
  rest: number
}

/** For ten seconds, as fast as a thumb can. */
async function pass({ view, step, rest }: Pass) {
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  const list = document.querySelector(view)!
  const start = await nextFrame()
  let [last, longest] = [start, 0]
  for (let frame = 0; last - start < 10_000; frame++) {
    if (frame % rest === 0) list.scrollBy(step)
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}

const like = (page: Page) =>
  page.evaluate(async () => {
    const heart = document.querySelector<HTMLElement>('.sheet:not([inert]) [aria-label^=喜欢]')!
    const start = performance.now()
    heart.click()
    while (heart.ariaPressed !== 'true') await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - start
  })
