/*
 * Checks in a running browser what only computed layout and style can show: how a pressed button
 * looks, where its icon sits, and how well the theme's texts stand out from their grounds. The
 * tests share one page, set up once, and each opens the sample it needs before it measures.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'

let page: Page
let open: Awaited<ReturnType<typeof samplesOnPhone>>['open']

beforeAll(async () => ({ page, open } = await samplesOnPhone()))

test('a button fades while it is pressed, and its icon sits in its middle', async () => {
  await open('pickers/OverlayMenu')
  const button = page.getByRole('button', { name: '左上' })
  const offsetOf = (button: Element) => {
    const [outer, icon] = [button, button.firstElementChild!].map((box) => box.getBoundingClientRect())
    // The difference of the summed edges is twice the distance between the two middles, so a limit
    // of 1 allows half a pixel. A button from 100 to 140 with an icon from 112 to 130 gives 240 -
    // 242, hence 2, and fails.
    return Math.abs(outer!.top + outer!.bottom - icon!.top - icon!.bottom)
  }
  expect(await button.evaluate(offsetOf)).toBeLessThan(1)
  const opacity = () => button.evaluate((element) => Number(getComputedStyle(element).opacity))
  expect(await opacity()).toBe(1)
  await button.hover()
  await page.mouse.down()
  expect(await opacity()).toBeLessThan(0.7)
  await page.mouse.move(195, 600)
  // The page is shared, so a button left pressed would reach into the next test.
  await page.mouse.up()
})

test.each(['light', 'dark'] as const)('secondary and pink texts are read with ease on every ground: %s', async (theme) => {
  await open('pickers/OverlayMenu', theme)
  const lowest = await page.evaluate(lowestContrast, {
    texts: ['--text-secondary', '--primary-text'],
    grounds: ['--background', '--card', '--grey-6', '--menu-background'],
  })
  expect(lowest).toBeGreaterThan(4.5)
})

/**
 * Playwright sends this function to the page as source text, so it may use nothing but its
 * argument and the browser's globals.
 */
function lowestContrast({ texts, grounds }: { texts: string[]; grounds: string[] }) {
  const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!
  const probe = document.body.appendChild(document.createElement('i'))
  const brightness = (name: string) => {
    // A canvas can't resolve `var()`, so an element in the document computes the colour first.
    probe.style.color = `var(${name})`
    canvas.fillStyle = getComputedStyle(probe).color
    canvas.fillRect(0, 0, 1, 1)
    const [red, green, blue] = [...canvas.getImageData(0, 0, 1, 1).data].map((part) => (part / 255) ** 2.2)
    // The added 0.05 makes the quotient of two results a contrast ratio: black gives 0.05 and
    // white 1.05, hence 21.
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue! + 0.05
  }
  const ratios = texts.flatMap((text) => grounds.map((ground) => brightness(text) / brightness(ground)))
  probe.remove()
  // Dark on light gives a ratio below 1, so the inverse counts there: 0.2 becomes 5. The worst
  // pair decides.
  return Math.min(...ratios.map((ratio) => Math.max(ratio, 1 / ratio)))
}
