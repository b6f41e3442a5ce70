import type { Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'
import { slowDown } from './slow-down.ts'

/** A long talk on a phone four times slower than this machine: read back while the assistant answers. */
export async function measure(count = 10_000): Promise<Figure[]> {
  const { page } = await openFilledPhone(`import('/tests/bench/page/fill-chat.ts').then((page) => page.fillChat(${count}))`)
  await page.evaluate(`void phone.pages.toNamed('/home/live-chat')`)
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.getByRole('button', { name: '键盘' }).last().click()
  await page.getByRole('textbox').last().fill('这个月我们去过哪些公园？')
  await slowDown(page)
  await page.keyboard.press('Enter')
  await page.getByText('（测试').waitFor()
  const value = await page.evaluate(readBack)
  return [{ name: `longest frame while ${count} messages are read back and an answer is typed`, unit: 'ms', value, goal: 50 }]
}

/** As fast as a thumb can, for ten seconds. */
async function readBack() {
  const nextFrame = () => new Promise<number>(requestAnimationFrame)
  const list = document.querySelector('.messages')!
  const start = await nextFrame()
  let [last, longest] = [start, 0]
  while (last - start < 10_000) {
    list.scrollBy({ top: -130, behavior: 'instant' })
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}
