import type { Locator, Page } from 'playwright-core'

interface Point {
  x: number
  y: number
}

/** Puts a finger on the screen. */
export async function putFinger(page: Page, { x, y }: Point, now = Date.now) {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: now() / 1000 })
  await touch('touchStart', [{ x, y }])
  return {
    /** Slides away from where it began. */
    async slide(dx: number, dy: number) {
      for (let step = 1; step <= 20; step++) await touch('touchMove', [{ x: x + (dx * step) / 20, y: y + (dy * step) / 20 }])
    },
    async lift() {
      await touch('touchEnd', [])
      await session.detach()
    },
  }
}

/** Lets go only when the menu is there: a busy machine may take longer than a finger rests. */
export async function openMenuOf(card: Locator) {
  const page = card.page()
  await card.hover()
  await page.mouse.down()
  await page.getByRole('menuitem').first().waitFor()
  await page.mouse.up()
}

/** Both taps are on their way before the page hears of the first one: a busy machine doesn't tear them apart. */
export async function tapTwice(page: Page, { x, y }: Point) {
  const session = await page.context().newCDPSession(page)
  const down = () => session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] })
  const up = () => session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await Promise.all([down(), up(), down(), up()])
  await session.detach()
}

/** The finger is equally fast on every machine. */
export async function swipe(page: Page, from: Point, dx: number, dy = 0) {
  let time = Date.now()
  const finger = await putFinger(page, from, () => (time += 16))
  await finger.slide(dx, dy)
  await finger.lift()
}
