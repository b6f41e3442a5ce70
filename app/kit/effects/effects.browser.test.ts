import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'

test('effects rest under another page, and for whoever wants less motion', async () => {
  const { page, open } = await samplesOnPhone()
  await open('effects/LiveBackground')
  const background = page.locator('.live')
  const movesOn = () =>
    background.evaluate(async (view) => {
      const before = view.getAttribute('style')
      for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame)
      return view.getAttribute('style') !== before
    })
  await expect.poll(movesOn).toBe(true)

  await page.emulateMedia({ reducedMotion: 'reduce' })
  await expect.poll(movesOn).toBe(false)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await expect.poll(movesOn).toBe(true)

  const cover = await page.evaluateHandle<{ openSample(name: string): void }>("import('/app/features/samples/samples.ts')")
  await cover.evaluate(({ openSample }) => void openSample('tabs/TabBar'))
  await expect.poll(movesOn).toBe(false)
})
