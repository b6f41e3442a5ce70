/*
 * Opens the samples of the effects in a real browser and checks when they move, when they rest and
 * what they leave on the page. Motion starts and stops a little after its cause, so it is polled
 * instead of read once.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'

test('effects rest under another page, and for whoever wants less motion', async () => {
  const { page, open } = await samplesOnPhone()
  await open('effects/LiveBackground')
  const background = page.locator('.live')
  // The animations may run on elements inside the background, so the whole subtree is asked.
  // Paused ones remain in the list, which is why their state is looked at.
  const movesOn = () =>
    background.evaluate((view) => view.getAnimations({ subtree: true }).some(({ playState }) => playState === 'running'))
  await expect.poll(movesOn).toBe(true)

  await page.emulateMedia({ reducedMotion: 'reduce' })
  await expect.poll(movesOn).toBe(false)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await expect.poll(movesOn).toBe(true)

  // Imported within the page, the module is the one the app itself may use, so the sample opens in
  // the running app and covers the background.
  const cover = await page.evaluateHandle<{ openSample(name: string): void }>("import('/app/features/samples/samples.ts')")
  // The result is dropped with void, so that the evaluation doesn't wait for anything openSample
  // might return.
  await cover.evaluate(({ openSample }) => void openSample('tabs/TabBar'))
  await expect.poll(movesOn).toBe(false)
})

test('the night sky twinkles, but not for an app in the background', async () => {
  const { page, open } = await samplesOnPhone()
  await open('effects/Starfield')
  const sky = page.locator('.sky')
  // Two pictures taken one after the other differ while the sky moves. A pair that happens to be
  // equal does no harm, as the poll tries again.
  const movesOn = async () => !(await sky.screenshot()).equals(await sky.screenshot())
  await expect.poll(movesOn).toBe(true)
  await page.evaluate("import('/app/platform/lifecycle.ts').then(({ lifecycle }) => lifecycle.set('paused'))")
  await expect.poll(movesOn).toBe(false)
})

test('every touch sets a big heart and ten small ones free, counts, and leaves nothing behind', async () => {
  const { page, open } = await samplesOnPhone()
  await open('effects/Hearts')
  const button = page.getByRole('button', { name: '给Ta比心' })
  // Touching and counting happen in one evaluation, since hearts counted from outside might
  // already have gone.
  const risen = await button.evaluate(async (button) => {
    const detector = button.parentElement!
    button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    // Gives the page a frame to put the hearts into the document.
    await new Promise(requestAnimationFrame)
    return detector.querySelectorAll('.heart').length
  })
  expect(risen).toBe(11)
  await button.click()
  await page.getByText('给Ta比心 13').waitFor()
  await expect.poll(() => page.locator('.heart').count()).toBe(0)
})
