import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import type { Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'

/** Pixels that the strongest flick of a thumb moves a list in one frame. */
const step = 130

/** Ten seconds; all cards would take four minutes. */
const frames = 600

/** Scrolls 5,000 cards down from the top and up from the end, on a phone four times slower than this machine. */
export async function measure(): Promise<Figure[]> {
  const { page, open } = await samplesOnPhone()
  await open('lists/LongList')
  await page.getByRole('listitem').first().waitFor()
  await slowDown(page)
  const down = await page.evaluate(scroll, { step, frames })
  await page.evaluate(() => document.querySelector('.list')!.scrollTo({ top: Number.MAX_SAFE_INTEGER, behavior: 'instant' }))
  await page.waitForTimeout(1000)
  const up = await page.evaluate(scroll, { step: -step, frames })
  return [
    { name: 'longest frame while 5,000 cards are scrolled', unit: 'ms', value: Math.max(down.frame, up.frame), goal: 50 },
    { name: 'most cards in the page at a time', unit: 'cards', value: Math.max(down.cards, up.cards), goal: 60 },
    { name: 'furthest jump of a card on the way back', unit: 'px', value: up.jump, goal: 1 },
  ]
}

async function scroll({ step, frames }: { step: number; frames: number }) {
  const list = document.querySelector('.list')!
  const nextFrame = () => new Promise<number>((done) => requestAnimationFrame(done))
  const topOf = (row: Element) => row.getBoundingClientRect().top
  const most = { frame: 0, cards: 0, jump: 0 }
  let last = await nextFrame()
  for (let frame = 0; frame < frames; frame++) {
    const from = list.scrollTop
    const rows = list.querySelectorAll('[role=listitem]')
    const row = rows[rows.length >> 1]!
    const top = topOf(row)
    list.scrollBy({ top: step, behavior: 'instant' })
    const isWhole = Math.abs(list.scrollTop - from) === Math.abs(step)
    const now = await nextFrame()
    most.frame = Math.max(most.frame, now - last)
    most.cards = Math.max(most.cards, rows.length)
    if (isWhole && row.isConnected) most.jump = Math.max(most.jump, Math.abs(top - step - topOf(row)))
    last = now
  }
  return most
}
