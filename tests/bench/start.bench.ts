import type { Phone } from '#tests/support/phone.ts'
import { median, type Figure } from './figure.ts'
import { openFilledPhone } from './filled-phone.ts'

const rounds = 15

/** From the address to the painted home page of someone who is logged in; both phones start in turns. */
export async function measure(few = 100, many = 100_000): Promise<Figure[]> {
  const phones = [await openDiary(few), await openDiary(many)]
  const times = phones.map((): number[] => [])
  for (let round = 0; round < rounds; round++) {
    for (const [index, phone] of phones.entries()) times[index]!.push(await timeOfStart(phone))
  }
  const [baseline, value] = times.map(median)
  return [{ name: `start with ${many} records, not ${few}`, unit: 'ms', value: value!, baseline, goal: 1.1 }]
}

const openDiary = (count: number) =>
  openFilledPhone(`import('/tests/bench/page/fill-diary.ts').then((page) => page.fillDiary(${count}))`)

/** By the page's own clock. The phone is left empty, so that it doesn't disturb the other one. */
async function timeOfStart(phone: Phone) {
  await phone.open()
  const isPainted = () => !document.querySelector('#launch') && performance.now()
  const time = (await (await phone.page.waitForFunction(isPainted)).jsonValue()) as number
  await phone.page.goto('about:blank')
  return time
}
