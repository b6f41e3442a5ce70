import type { CDPSession } from 'playwright-core'
import { readSmsCode } from '#server/testing/sms-code.ts'
import { logIn, passGuide, press, publish } from '#tests/journeys/entrance.ts'
import { swipe } from '#tests/support/finger.ts'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { people } from '../../scripts/demo/family.ts'
import { fillServer } from '../../scripts/demo/fill.ts'
import { median, type Figure } from './figure.ts'
import { slowDown } from './slow-down.ts'

interface Watching {
  /** When the first card was painted. */
  painted?: number
  /** Whoever asks for each frame keeps the page busy: frames are followed only as long as they count. */
  isFollowed: boolean
  longestFrame: number
  touched: Set<string>
}

declare const watching: Watching
declare const followFrames: () => void
declare const untilSeen: (find: () => Element | null | undefined) => Promise<void>

/** The first home page with a family's records, on a phone four times slower than this machine. */
export async function measure(count = Number(process.env.RECORDS ?? 100_000)): Promise<Figure[]> {
  const [few, phone] = await Promise.all([openDiary(100), openDiary(count)])
  const baseline = await timeOfStart(few)
  // Who is slowed down keeps a core busy, even at rest.
  await few.page.close()
  const start = await timeOfStart(phone)
  const [sent, longestFrame, touched] = await sendSome(phone)
  return [
    { name: "start to today's cards", unit: 'ms', value: start, goal: 2500 },
    { name: 'the same, not with 100 records', unit: 'ms', value: start, baseline, goal: 1.2 },
    { name: '"send" to the card on the screen', unit: 'ms', value: sent, goal: 75 },
    { name: 'cards redrawn while the assistant writes', unit: '', value: touched, goal: 1 },
    { name: 'longest frame meanwhile', unit: 'ms', value: longestFrame, goal: 50 },
    ...(await walkThroughYear(phone)),
  ]
}

/** A phone that has all the records of a family. However many they are, its first screen shows the same cards. */
async function openDiary(count: number) {
  const system = await startSystem()
  const readCode = (mobile: string) => readSmsCode(system.dataDir, mobile)
  await fillServer({ address: `http://localhost:${system.port}`, readCode, count, seed: 1 })
  await system.smsCode(people.mother.phone)
  const phone = await openPhone(system)
  // The family's reminders would ask for it, above the cards.
  await phone.page.context().grantPermissions(['notifications'])
  const isStill = followSync(phone)
  await passGuide(phone)
  await logIn(phone, system, people.mother.phone)
  await isStill()
  for (const [index, text] of ['早饭吃了小米粥', '午饭后睡了两个小时', '晚饭前去楼下走了走'].entries()) {
    await publish(phone, text)
    await phone.page.getByText('我记下了').nth(index).waitFor()
  }
  await phone.page.addInitScript(watch)
  return phone
}

/** Waits until the phone has asked for nothing for a while. */
function followSync({ page }: Phone) {
  let last = Date.now()
  page.on('response', () => (last = Date.now()))
  return async () => {
    while (Date.now() - last < 15_000) await page.waitForTimeout(1000)
  }
}

function watch() {
  const watching: Watching = { isFollowed: false, longestFrame: 0, touched: new Set() }
  const followFrames = () => {
    Object.assign(watching, { isFollowed: true, longestFrame: 0 })
    let last = performance.now()
    requestAnimationFrame(function frame(now) {
      watching.longestFrame = Math.max(watching.longestFrame, now - last)
      last = now
      if (watching.isFollowed) requestAnimationFrame(frame)
    })
  }
  requestAnimationFrame(function frame(now) {
    if (document.querySelector('article')) watching.painted = now
    else requestAnimationFrame(frame)
  })
  /** Waits for a card that isn't there yet, and then for the end of the frame that draws it, not for what follows. */
  const untilSeen = (find: () => Element | null | undefined) =>
    new Promise<void>((done) => {
      const sizes = new ResizeObserver(() => {
        sizes.disconnect()
        void scheduler.postTask(done, { priority: 'user-blocking' })
      })
      const changes = new MutationObserver(() => {
        const card = find()
        if (!card) return
        changes.disconnect()
        sizes.observe(card)
      })
      changes.observe(document.body, { subtree: true, childList: true })
    })
  Object.assign(window, { watching, followFrames, untilSeen })
}

async function timeOfStart(phone: Phone) {
  await slowDown(phone.page)
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    await phone.page.reload()
    await phone.page.getByRole('article').first().waitFor()
    times.push(await phone.page.evaluate(() => watching.painted!))
  }
  return median(times)
}

const said = ['带宝宝去公园喂鱼', '水面上都是小圈圈', '回来的路上睡着了', '晚饭吃了一整碗面', '睡前讲了三个故事']

/** Milliseconds to a card, and the longest frame and the most cards touched while the assistant writes into one. */
async function sendSome(phone: Phone) {
  const [times, frames, touched]: number[][] = [[], [], []]
  for (const text of said) {
    await phone.page.getByRole('textbox').fill(text)
    await phone.page.getByRole('button', { name: '发送' }).waitFor()
    times!.push(await phone.page.evaluate(timeToCard, text))
    const card = phone.page.getByRole('article').filter({ hasText: text })
    await card.getByText('测试').waitFor()
    await phone.page.evaluate(noteTouched)
    await card.getByText('我记下了').waitFor()
    const [frame, cards] = await phone.page.evaluate(endWatch)
    frames!.push(frame!)
    touched!.push(cards!)
  }
  return [median(times!), Math.max(...frames!), Math.max(...touched!)] as const
}

async function timeToCard(text: string) {
  const start = performance.now()
  document.querySelector<HTMLElement>('[aria-label=发送]')!.click()
  await untilSeen(() => [...document.querySelectorAll('article')].find((card) => card.textContent!.includes(text)))
  return performance.now() - start
}

function endWatch() {
  watching.isFollowed = false
  return [watching.longestFrame, watching.touched.size]
}

function noteTouched() {
  watching.touched = new Set()
  followFrames()
  const cardOf = ({ target }: MutationRecord) => target.parentElement?.closest('article')?.querySelector('p')
  const note = (changes: MutationRecord[]) => {
    for (const change of changes) watching.touched.add(cardOf(change)?.textContent ?? 'the page')
  }
  const what = { subtree: true, childList: true, characterData: true }
  for (const card of document.querySelectorAll('article')) new MutationObserver(note).observe(card, what)
}

/** The days of a year are looked at, back from today, and then today again. */
async function walkThroughYear(phone: Phone): Promise<Figure[]> {
  const session = await slowDown(phone.page)
  await press(phone, '选择日期')
  await phone.page.waitForTimeout(1000)
  await turnWeekBack(phone)
  const times = await phone.page.evaluate(chooseDays, 200)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  // By then the browser has compiled what it will need.
  await lookBack(phone, 4)
  const before = await memoryOf(session)
  await lookBack(phone, 52)
  await press(phone, '返回今天')
  await phone.page.waitForTimeout(1000)
  const after = await memoryOf(session)
  return [
    { name: 'another day chosen to its cards', unit: 'ms', value: median(times), goal: 75 },
    { name: 'memory after a year of days and back', unit: 'MB', value: after, baseline: before, goal: 1.2 },
  ]
}

async function memoryOf(session: CDPSession) {
  for (let time = 0; time < 3; time++) await session.send('HeapProfiler.collectGarbage')
  return (await session.send('Runtime.getHeapUsage')).usedSize / 1_000_000
}

async function lookBack(phone: Phone, weeks: number) {
  for (let week = 0; week < weeks; week++) {
    await turnWeekBack(phone)
    await phone.page.evaluate(chooseDays, 0)
  }
}

async function turnWeekBack({ page }: Phone) {
  const weekBefore = 7
  const { x, y } = (await page.getByRole('button', { name: /^\d+月\d+日/ }).nth(weekBefore + 3).boundingBox())!
  await swipe(page, { x, y }, 215)
  await page.waitForTimeout(400)
}

/** Taps the days of the week in view, one after another, with a pause after each; milliseconds until its cards were painted. */
async function chooseDays(pause: number) {
  const days = [...document.querySelectorAll<HTMLElement>('[aria-label*=有记录][aria-pressed=false]')]
    .filter((day) => day.checkVisibility() && !day.closest('[inert]'))
  const times: number[] = []
  for (const day of days.reverse()) {
    const before = document.querySelector('article')
    const start = performance.now()
    day.click()
    await untilSeen(() => (before?.isConnected ? undefined : document.querySelector('article')))
    times.push(performance.now() - start)
    await new Promise((done) => setTimeout(done, pause))
  }
  return times
}
