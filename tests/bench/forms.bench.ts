import { openHome } from '#tests/journeys/entrance.ts'
import { startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

const rounds = 3

/** Each form of the baby's tab, on a phone four times slower than this machine. */
export async function measure(): Promise<Figure[]> {
  const { page } = await openHome(await startSystem())
  await page.evaluate(`void phone.pages.toNamed('/home/menstruation/menstruation-form')`)
  await page.getByRole('tab', { name: '宝宝' }).click()
  await page.getByText('母乳亲喂').waitFor()
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const medians = await page.evaluate(timeForms, rounds)
  return [{ name: 'opening the slowest form', unit: 'ms', value: Math.max(...medians), goal: 100 }]
}

/** From the tap to the painted fields. */
async function timeForms(rounds: number) {
  const nextFrame = () => new Promise(requestAnimationFrame)
  const wait = (time: number) => new Promise((done) => setTimeout(done, time))
  const medians: number[] = []
  for (const row of document.querySelectorAll<HTMLElement>('.sheet:not([inert]) .tab button.tile')) {
    const times: number[] = []
    for (let round = 0; round < rounds; round++) {
      const start = performance.now()
      row.click()
      while (!document.querySelector('[role=dialog] .rows')) await nextFrame()
      await nextFrame()
      times.push(performance.now() - start)
      await wait(500)
      document.querySelector<HTMLElement>('.mask:has(+ [role=dialog])')!.click()
      while (document.querySelector('[role=dialog]')) await wait(100)
    }
    medians.push(times.sort((a, b) => a - b)[rounds >> 1]!)
  }
  return medians
}
