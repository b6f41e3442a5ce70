/*
 * Drives sample lists in a browser and checks what a reader would notice: whether his row stays
 * put, the ends load, the focus survives and headers stick. The tests share one page, and each
 * opens its own sample first. They press the sample's buttons or scroll, wait for the list to
 * rest, and then measure. Places are mostly taken on the screen, not from the scroll position,
 * since that may change while the row stays where it is.
 */
import type { ElementHandle, Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'

let page: Page
let samples: Awaited<ReturnType<typeof samplesOnPhone>>

beforeAll(async () => {
  samples = await samplesOnPhone()
  page = samples.page
})

async function open(name: string) {
  await samples.open(`lists/${name}`)
  await page.getByRole('listitem').first().waitFor()
}

/**
 * The name may be just a part of the button's words; where several match, the last in the document
 * is pressed.
 */
const press = (name: string) => page.getByRole('button', { name }).last().click()
const topOf = async (row: ElementHandle) => (await row.boundingBox())!.y

async function scrollBy(top: number) {
  // Runs in the page, which can't see the variables out here, so the distance is handed in.
  // 'instant' overrules any smooth scrolling.
  await page.locator('.list').evaluate((list, top) => list.scrollBy({ top, behavior: 'instant' }), top)
  await atRest(page)
}

/**
 * The sign of the step gives the direction. The loop has no limit of its own: a text that never
 * turns up ends in the test's timeout.
 */
async function scrollTo(text: string, step: number) {
  while (!(await page.getByText(text).isVisible())) await scrollBy(step)
}

/** The row in the middle of the screen, as soon as one is there: the list may still slide in. */
const rowInView = async () =>
  (await page.waitForFunction(() => document.elementFromPoint(195, 500)?.closest('[role=listitem]'))).asElement()!

test('rows that come, go or grow above leave the reader where he is', async () => {
  await open('LongList')
  await scrollBy(5000)
  // A handle to this very element, not a search that could find another row later.
  const row = await rowInView()
  const top = await topOf(row)
  for (const change of ['写一条', '插一条', '删第一条', '叶叶回复']) {
    await press(change)
    await atRest(page)
    // Soft, so that one failing change doesn't hide the others, and each is reported by its name.
    // Less than two pixels leaves room for rounding.
    expect.soft(Math.abs((await topOf(row)) - top), change).toBeLessThan(2)
  }
})

test('a row that cannot be drawn takes no other with it', async () => {
  await open('LongList')
  await press('坏一条')
  await page.getByText('这一条没有显示出来').waitFor()
  const rows = page.getByRole('listitem').locator('article')
  const first = await rows.first().textContent()
  await press('写一条')
  // Once the new row is on top, the former first one must be second: the list goes on drawing
  // beside the broken row.
  await expect.poll(() => rows.first().textContent()).not.toBe(first)
  expect(await rows.nth(1).textContent()).toBe(first)
})

test('a row is brought out from under what lies over the ends of the list', async () => {
  await open('LongList')
  const list = (await page.locator('.list').boundingBox())!
  const place = async () => {
    const row = (await page.locator('[aria-posinset="13"]').boundingBox())!
    // `below` is the gap between the list's upper edge and the row, `above` the one between the
    // row and the lower edge.
    return { below: Math.round(row.y - list.y), above: Math.round(list.y + list.height - row.y - row.height) }
  }
  await press('补一条')
  // Coming from further down, the row stops 120 pixels short of the lower edge; after the scroll
  // it comes from above and stops 40 below the upper one.
  await expect.poll(place).toMatchObject({ above: 120 })
  await scrollBy(5000)
  await press('补一条')
  await expect.poll(place).toMatchObject({ below: 40 })
})

test('a growing row redraws no other', async () => {
  await open('LongList')
  const redrawn = page.evaluate(async () => {
    const others = [...document.querySelectorAll('article')].slice(1)
    const changes = new MutationObserver(() => {})
    for (const other of others) changes.observe(other, { subtree: true, childList: true, attributes: true, characterData: true })
    await new Promise((done) => setTimeout(done, 1000))
    return changes.takeRecords().length
  })
  await press('叶叶回复')
  expect(await redrawn).toBe(0)
  await page.getByText('我读到了').waitFor()
})

test('both ends load further rows; a cut line is tried again', async () => {
  await open('LoadingList')
  const row = await rowInView()
  const top = await topOf(row)
  const position = () => row.getAttribute('aria-posinset').then(Number)
  // The row's number rises as earlier rows are put before it, while its place on the screen must
  // stay the same.
  await expect.poll(position).toBeGreaterThan(10)
  await atRest(page)
  expect(Math.abs((await topOf(row)) - top)).toBeLessThan(2)
  await scrollTo('再试一次', 5000)
  await page.getByText('再试一次').click()
  await scrollTo('没有更多了', 5000)
  await scrollTo('没有更早的了', -20_000)
})

test('a chat stays at its end while a message is written, but not for someone who reads back until he says something', async () => {
  await open('ChatList')
  const message = page.getByRole('listitem').last()
  const written = (length: number) => expect.poll(async () => (await message.textContent())!.length).toBeGreaterThan(length)
  // The pixels still hidden below the visible part; 0 is the very end.
  const distance = () => page.locator('.list').evaluate((list) => list.scrollHeight - list.scrollTop - list.clientHeight)
  await press('叶叶写字')
  await written(10)
  await expect.poll(distance).toBeLessThan(2)
  // Reading back a little must be enough to stop the list from following the message that still
  // grows.
  await page.locator('.list').evaluate((list) => list.scrollBy(0, -100))
  const row = await rowInView()
  const top = await topOf(row)
  await written(40)
  expect(Math.abs((await topOf(row)) - top)).toBeLessThan(2)
  // Words of one's own lead back to the end, even for someone who was reading further up.
  await press('发一句')
  await expect.poll(distance).toBeLessThan(2)
})

test('a list that was away comes back to the same row, and from its top to what is new there', async () => {
  await open('LongList')
  const top = () => page.locator('.list').evaluate((list) => list.scrollTop)
  await press('离开再回来')
  await atRest(page)
  // Left at the very top, the list returns to the top and not to the row that was there.
  expect(await top()).toBe(0)
  await scrollBy(30_000)
  const place = async () => {
    const row = await rowInView()
    return [await row.textContent(), Math.round(await topOf(row))]
  }
  const before = await place()
  await press('离开再回来')
  await atRest(page)
  // Text and height on the screen both count: the same row in the same place.
  expect(await place()).toEqual(before)
})

test('the keyboard stays in its row, however far the list is scrolled', async () => {
  await open('LongList')
  await page.getByRole('listitem').first().getByRole('button').focus()
  await scrollBy(30_000)
  // The focused row has to stay in the document though it is 30,000 pixels away; if it were
  // removed, the focus would fall back to the body and this would be undefined.
  expect(await page.evaluate(() => document.activeElement?.closest('[aria-posinset]')?.ariaPosInSet)).toBe('1')
  // The next stop is the row after it, not one of those now on the screen.
  await page.keyboard.press('Tab')
  expect(await page.evaluate(() => document.activeElement?.closest('[aria-posinset]')?.ariaPosInSet)).toBe('2')
})

test('a section header stays at the top until the next one pushes it out', async () => {
  await open('SectionList')
  const header = (name: string) => page.locator('.frame header', { hasText: name })
  const top = async (name: string) => (await header(name).boundingBox())!.y
  const edge = await top('今天')
  await scrollBy(1000)
  expect(await top('昨天')).toBe(edge)
  const next = await top('本周')
  // Leaves the next header 20 pixels below the edge, so that it has begun to push.
  await scrollBy(next - edge - 20)
  const { height } = (await header('昨天').boundingBox())!
  // The lower end of the pushed header touches the next one: at a height of 50 its top is 30 above
  // the edge.
  expect(await top('昨天')).toBeCloseTo(edge + 20 - height, 0)
  // The opacity falls from 1 towards 0.5 with the part still showing: 20 of 40 pixels give 0.75.
  expect(Number(await header('昨天').evaluate((element) => element.style.opacity))).toBeCloseTo(0.5 + 10 / height, 1)
})
