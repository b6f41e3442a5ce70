/*
 * Plays through opening, covering and closing pages in a browser, with a small diary as the app.
 * One page and one diary module serve all tests, and the diary is started anew before each. Most
 * tests act through buttons, swipes or the back button and then read the names of what is open,
 * from the bottom up, so a wrong step shows as a name too many or too few.
 */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe, tapTwice } from '#tests/support/finger.ts'
import { openModule } from '#tests/support/modules.ts'

let page: Page
let diary: Awaited<ReturnType<typeof openModule<typeof import('./testing/diary.ts')>>>['module']

beforeAll(async () => {
  const opened = await openModule<typeof import('./testing/diary.ts')>('/app/kit/navigation/testing/diary.ts')
  page = opened.phone.page
  diary = opened.module
  await diary.openDiary()
})

beforeEach(async () => {
  await diary.restart()
  // The diary of the test before lies below until the new one is drawn.
  await expect.poll(() => page.getByLabel('草稿').count()).toBe(1)
})

/**
 * Covered pages stay in the document and may hold a button of the same name; the last one belongs
 * to the page on top.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click()

/**
 * Taps a spot, not an element: the second tap lands on whatever lies there by then. The button
 * must be at rest before it is measured, or the spot would be off.
 */
async function pressTwice(name: string) {
  await atRest(page)
  const { x, y, width, height } = (await page.getByRole('button', { name, exact: true }).last().boundingBox())!
  await tapTwice(page, { x: x + width / 2, y: y + height / 2 })
}

const heading = (text: string) => page.getByRole('heading', { name: text }).waitFor()

test('a page below keeps its place and its half-typed text, and gets the answer', async () => {
  await page.getByLabel('草稿').fill('今天')
  await press('第50篇')
  await heading('50，共打开1次')
  expect(await page.getByLabel('草稿').isVisible()).toBe(true)
  // The page below is still drawn, but an inert ancestor keeps it from being touched or focused.
  expect(await page.getByLabel('草稿').evaluate((input) => input.closest('[inert]') !== null)).toBe(true)
  await press('完成')
  await page.getByText('读完50').waitFor()
  expect(await page.getByLabel('草稿').inputValue()).toBe('今天')
  expect(await page.locator('.diary').evaluate((list) => list.scrollTop)).toBeGreaterThan(1000)
})

test('a page that waits for its first words comes without them, and gives the focus back', async () => {
  await page.getByRole('button', { name: '第3篇', exact: true }).focus()
  await diary.openSlowNote()
  await press('完成')
  await expect.poll(() => page.evaluate(() => document.activeElement!.textContent)).toBe('第3篇')
})

test('a page that is open already is gone back to', async () => {
  await press('第1篇')
  await press('下一篇')
  await press('下一篇')
  expect(await diary.names()).toEqual(['/home', '/home/diary', '/note#1', '/note#2', '/note#3'])
  // Going to the first note again closes the second and third instead of putting a fourth on top.
  await press('第一篇')
  expect(await diary.names()).toEqual(['/home', '/home/diary', '/note#1'])
})

test('a page that closes while another asks is not waited for', async () => {
  await diary.goBackToClosing()
  expect(await diary.names()).toEqual(['/home', '/home/diary'])
})

test('the second tap on a button that closes a dialog doesn\'t reach the page below', async () => {
  await diary.askSomething()
  await pressTwice('确定')
  await atRest(page)
  expect(await diary.names()).toEqual(['/home', '/home/diary'])
})

test('the second tap on a button that closes a page doesn\'t reach the one below', async () => {
  // The browser page is shared, so the setting is taken back even when this test fails.
  onTestFinished(() => page.emulateMedia({ reducedMotion: null }))
  // With less motion the closing page is gone at once, and the note below has the same button in
  // its place. A second tap that got through would close that one too.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await press('第1篇')
  await press('下一篇')
  await heading('2，')
  await pressTwice('完成')
  await atRest(page)
  expect(await diary.names()).toEqual(['/home', '/home/diary', '/note#1'])
})

test('the back button asks the page, then closes it, then shows the first tab, then leaves', async () => {
  await diary.restart('/home/album')
  await diary.openLockedNote()
  const seen = []
  // Locked, the guard refuses and the note stays. Unlocked, the note closes and the album shows.
  // On the third press only the last page is left, so it goes to the first tab.
  for (const isUnlocked of [false, true, true]) {
    if (isUnlocked) await diary.unlockNote()
    await page.goBack()
    await atRest(page)
    seen.push((await diary.names()).at(-1))
  }
  expect(seen).toEqual(['/note', '/home/album', '/home/diary'])
})

test('a page follows the finger from the left edge, and only from there', async () => {
  await press('第1篇')
  await heading('1，共打开1次')
  // The same distance from x = 100 leaves all three names; from x = 5 it closes the note.
  await swipe(page, { x: 100, y: 400 }, 250)
  expect(await diary.names()).toHaveLength(3)
  await swipe(page, { x: 5, y: 400 }, 250)
  await expect.poll(diary.names).toHaveLength(2)
})

test('a page that closes is seen on its way out', async () => {
  await press('第1篇')
  await atRest(page)
  // Click and count happen inside the browser, one frame apart, since a round trip to the test
  // could outlast the motion.
  const motions = await page.getByRole('button', { name: '完成' }).last().evaluate(async (button: HTMLElement) => {
    const note = button.closest('.page')!
    button.click()
    await new Promise(requestAnimationFrame)
    return note.getAnimations().length
  })
  expect(motions).toBe(1)
})

test('opening and closing a page leaves nothing behind', async () => {
  const before = await diary.count()
  for (const name of ['第1篇', '第2篇', '第3篇']) {
    await press(name)
    await press('完成')
  }
  // A page's scope is closed a tick after the page has left the list, so the count may need a
  // moment to fall back.
  await expect.poll(diary.count).toEqual(before)
})

test('a name without a page says so and stays', async () => {
  await diary.openMissing()
  await page.getByText('这个页面还没有开放，敬请期待').waitFor()
  expect(await diary.names()).toEqual(['/home', '/home/diary'])
})

test('HTML from others brings no script, style, form or picture from elsewhere', async () => {
  const foul = [
    '<img src="x" onerror="alert(1)">',
    '<a href="javascript:alert(1)">看看</a>',
    '[打电话](tel:110) [回家](/home)',
    '<b style="position:fixed">你好</b>',
    '<form action="//x"><input></form>',
    '<svg><script>alert(1)</script></svg>',
    '![海边](https://elsewhere.test/x.png)',
  ]
  // Blank lines make each piece a Markdown block of its own, so one can't swallow the next.
  const clean = await diary.markdownToHtml(foul.join('\n\n'))
  // The harmless words must survive, or an empty answer would pass the check below.
  expect(clean).toMatch(/你好[^]*海边/)
  expect(clean).not.toMatch(/onerror|javascript:|href=|style=|<form|<input|<script|elsewhere/)
})

test('an address ends where Chinese words go on', async () => {
  // The full-width comma ends the address; without that the words after it would become part of
  // the link.
  expect(await diary.markdownToHtml('看看https://example.com/a?b=1，很有用。')).toContain('href="https://example.com/a?b=1"')
})
