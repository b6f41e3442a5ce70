/*
 * Times two steps into a long diary: from the tap on its tab to the first text, and from the tap
 * on a month to its calendar. The app is opened anew before each round, so that neither step
 * profits from an earlier one. The calendar is reached from the month just shown, which fixes the
 * order of the two.
 */
import { press } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { median, type Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'
import { timeFromTap } from './time-to.ts'

const rounds = 7

/** The first time since the app started, on a phone four times slower than this machine. */
export async function measure(days = 3000): Promise<Figure[]> {
  const phone = await openFilledPhone(
    `import('/tests/bench/page/fill-diary-days.ts').then((page) => page.fillDiaryDays(${days}))`,
  )
  const [months, calendars]: [number[], number[]] = [[], []]
  for (let round = 0; round < rounds; round++) {
    await startSlowly(phone)
    // Cards that are still empty don't count; the time runs until one has text.
    months.push(await timeFromTap(phone.page.getByRole('tab', { name: '日记' }), '.month + .cards .text:not(:empty)'))
    await phone.page.waitForTimeout(1000)
    calendars.push(await timeFromTap(phone.page.locator('.month').first(), '[role=dialog] .written'))
  }
  return [
    { name: `the latest month of a diary of ${days} days`, unit: 'ms', value: median(months), goal: 100 },
    { name: 'the calendar of that month', unit: 'ms', value: median(calendars), goal: 100 },
  ]
}

async function startSlowly(phone: Phone) {
  await phone.open()
  await press(phone, '光阴')
  await phone.page.getByRole('tab', { name: '日记' }).waitFor()
  // Lets the work of starting settle, so that it doesn't fall into the measured time.
  await phone.page.waitForTimeout(2000)
  await slowDown(phone.page)
}
