/*
 * Compares how long a long and a short list of countdowns take to open, then looks for the longest
 * frame while the long list is scrolled and its cards are turned. Both phones are filled and
 * slowed first and opened in alternating rounds. The steps after that depend on the page which the
 * last round left open.
 */
import type { Phone } from '#tests/support/phone.ts'
import { median, type Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'
import { timeToOpen } from './time-to.ts'

const rounds = 15

/** The list of 500 countdowns and that of 50, and their cards, on phones four times slower than this machine. */
export async function measure(few = 50, many = 500): Promise<Figure[]> {
  const phones = [await openCountdowns(few), await openCountdowns(many)]
  const times = phones.map((): number[] => [])
  for (let round = 0; round < rounds; round++)
    for (const [index, phone] of phones.entries()) times[index]!.push(await timeToList(phone))
  // Same order as `phones`: the short list is the baseline.
  const [baseline, value] = times.map(median)
  // Who is slowed down keeps a core busy, even at rest.
  await phones[0]!.page.close()
  const { page } = phones[1]!
  // The list has to be scrolled first, since turnCards leaves it by tapping a countdown.
  const [list, cards] = [await page.evaluate(scroll, '.days .list'), await turnCards()]
  return [
    { name: `list of ${many} countdowns, not ${few}`, unit: 'ms', value: value!, baseline, goal: 1.2 },
    { name: `longest frame while ${many} countdowns are scrolled`, unit: 'ms', value: list, goal: 50 },
    { name: `longest frame while ${many} cards turn`, unit: 'ms', value: cards, goal: 50 },
  ]

  async function turnCards() {
    await page.locator('.days article').last().click()
    await page.locator('.pager').waitFor()
    await page.waitForTimeout(1000)
    return page.evaluate(scroll, '.pager')
  }
}

async function openCountdowns(count: number) {
  const phone = await openFilledPhone(
    `import('/tests/bench/page/fill-countdowns.ts').then((page) => page.fillCountdowns(${count}))`,
  )
  // The app has to be up before it is slowed, or its start would be slowed as well.
  await phone.page.getByRole('button', { name: '我的' }).waitFor()
  await slowDown(phone.page)
  return phone
}

/** The list stays open for the last round. */
async function timeToList({ page }: Phone) {
  const back = page.locator('.page button[aria-label="返回"]').last()
  // No list is open in the first round, so there is nothing to go back from.
  if (await back.count()) await back.click()
  await page.waitForTimeout(1000)
  return timeToOpen(page, '/home/menstruation/countdown-days', '.days article [class*=count], .days article .today')
}

/** As fast as a thumb can. */
async function scroll(selector: string) {
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  // The last match is taken, as `timeToList` does with the back button.
  const view = [...document.querySelectorAll(selector)].at(-1)!
  let [last, longest] = [await nextFrame(), 0]
  for (let frame = 0; frame < 200; frame++) {
    // One function serves both list and pager, so it pushes along both axes; a view moves only
    // where it can scroll. Over 200 frames that asks for up to 26,000 pixels down and 12,000
    // across.
    view.scrollBy({ top: 130, left: 60, behavior: 'instant' })
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}
