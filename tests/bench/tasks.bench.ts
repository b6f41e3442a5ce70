import type { Phone } from '#tests/support/phone.ts'
import { median, type Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'
import { timeFromTap } from './time-to.ts'

const views = ['任务', '我的一天', '7 天', '月历']
const rounds = 5

/** Each view of the tasks with 5,000 of them and with 50, on phones four times slower than this machine. */
export async function measure(few = 50, many = 5000): Promise<Figure[]> {
  const phones = [await openTasks(few), await openTasks(many)]
  const figures: Figure[] = []
  for (const view of views) {
    const times = phones.map((): number[] => [])
    for (let round = 0; round < rounds; round++)
      for (const [index, phone] of phones.entries()) times[index]!.push(await timeToRows(phone, view))
    const [baseline, value] = times.map(median)
    figures.push({ name: `${view} with ${many} tasks, not ${few}`, unit: 'ms', value: value!, baseline, goal: 1.2 })
  }
  // Who is slowed down keeps a core busy, even at rest.
  await phones[0]!.page.close()
  const longest = await phones[1]!.page.evaluate(scrollAll)
  return [...figures, { name: `longest frame while ${many} tasks arrive and are scrolled`, unit: 'ms', value: longest, goal: 50 }]
}

async function openTasks(count: number) {
  const phone = await openFilledPhone(`import('/tests/bench/page/fill-tasks.ts').then((page) => page.fillTasks(${count}))`)
  await phone.page.evaluate(`void phone.pages.toNamed('/home/pelloqTask')`)
  await phone.page.getByRole('button', { name: '月历' }).waitFor()
  await slowDown(phone.page)
  return phone
}

/** From the list to this view. */
async function timeToRows({ page }: Phone, view: string) {
  const tab = (name: string) => page.locator('nav button', { hasText: name })
  await tab('列表').click()
  await page.waitForTimeout(500)
  return timeFromTap(tab(view), '.task')
}

/** Goes through the list of all tasks as fast as a thumb can, from when its first rows are there. */
async function scrollAll() {
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  const tab = [...document.querySelectorAll<HTMLElement>('nav button')].find((button) => button.innerText.includes('任务'))!
  tab.click()
  while (!document.querySelector('.task')) await nextFrame()
  await nextFrame()
  let [last, longest, still] = [await nextFrame(), 0, 0]
  while (still < 60) {
    const list = document.querySelector('.list')!
    const from = list.scrollTop
    list.scrollBy({ top: 130, behavior: 'instant' })
    still = list.scrollTop === from ? still + 1 : 0
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}
