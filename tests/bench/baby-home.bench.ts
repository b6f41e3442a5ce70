import type { Phone } from '#tests/support/phone.ts'
import { median, type Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'
import { timeToOpen } from './time-to.ts'

const rounds = 15

/** A child of whom much is told, and one of whom little is, on phones four times slower than this machine. */
export async function measure(few = 50, many = 5000): Promise<Figure[]> {
  const baseline = await timeToFeed(few)
  const value = await timeToFeed(many)
  return [{ name: `a child's home with ${many} records, not ${few}`, unit: 'ms', value, baseline, goal: 1.2 }]
}

/** Median milliseconds. */
async function timeToFeed(count: number) {
  const phone = await openFilledPhone(`import('/tests/bench/page/fill-diary.ts').then((page) => page.fillChild(${count}))`)
  await openOnce(phone)
  await slowDown(phone.page)
  const times: number[] = []
  for (let round = 0; round < rounds; round++) times.push(await openOnce(phone))
  // Who is slowed down keeps a core busy, even at rest.
  await phone.page.close()
  return median(times)
}

async function openOnce({ page }: Phone) {
  const time = await timeToOpen(page, '/home/babyHome', '.pages > .page:nth-child(2) article')
  await page.goBack()
  await page.locator('.pages > .page').nth(1).waitFor({ state: 'detached' })
  await page.waitForTimeout(500)
  return time
}
