import { logIn, passGuide } from '#tests/journeys/entrance.ts'
import { sources } from '#tests/support/modules.ts'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import type { Figure } from './figure.ts'

const rounds = 15

/** From the address to the painted home page of someone who is logged in; both phones start in turns. */
export async function measure(few = 100, many = 100_000): Promise<Figure[]> {
  const phones = [await openDiary(few), await openDiary(many)]
  const times = phones.map((): number[] => [])
  for (let round = 0; round < rounds; round++) {
    for (const [index, phone] of phones.entries()) times[index]!.push(await timeOfStart(phone))
  }
  const [baseline, value] = times.map((all) => all.sort((a, b) => a - b)[rounds >> 1]!)
  return [{ name: `start with ${many} records, not ${few}`, unit: 'ms', value: value!, baseline, goal: 1.2 }]
}

/** The sources stand at the app's own address for a while, and so write into its database. */
async function openDiary(count: number) {
  const system = await startSystem()
  const farEnd = { port: system.port }
  const phone = await openPhone(farEnd)
  await passGuide(phone)
  await logIn(phone, system, '13800000001')

  async function switchTo({ port }: { port: number }) {
    await phone.goOffline()
    farEnd.port = port
    await phone.goOnline()
    await phone.open()
  }

  await phone.page.evaluate(() => navigator.serviceWorker.ready.then((worker) => worker.unregister()))
  await switchTo(sources)
  await phone.page.evaluate(`import('/tests/bench/page/fill-diary.ts').then((page) => page.fillDiary(${count}))`)
  await switchTo(system)
  await phone.page.evaluate(async () => void (await navigator.serviceWorker.ready))
  return phone
}

/** By the page's own clock. The phone is left empty, so that it doesn't disturb the other one. */
async function timeOfStart(phone: Phone) {
  await phone.open()
  const isPainted = () => !document.querySelector('#launch') && performance.now()
  const time = (await (await phone.page.waitForFunction(isPainted)).jsonValue()) as number
  await phone.page.goto('about:blank')
  return time
}
