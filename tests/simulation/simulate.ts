import { Core } from '#server/core.ts'
import { isEntry, judgeAccountBook } from './account-book.ts'
import { Family } from './family.ts'
import { judge } from './judge.ts'
import { Leaks } from './leaks.ts'
import { Network } from './network.ts'
import { Outage } from './outage.ts'
import { Phone, type Saved } from './phone.ts'
import { loadCode } from './realm.ts'
import { judgeTicks } from './ticks.ts'
import { Users } from './users.ts'
import { World } from './world.ts'

process.env.TZ = 'Asia/Shanghai'

export const startThread = await loadCode()
const accounts = ['13800000001', '13800000002', '13800000003']

const unhandled: string[] = []
process.on('unhandledRejection', (error: Error) => {
  const isOfDead = ['The phone is dead', 'database is not open', 'statement has been finalized'].includes(error.message)
  if (!isOfDead) unhandled.push(`Nobody handled ${error.stack}`)
})

/** A server, the way to it, and accounts that share a calendar. */
export function found(seed: number) {
  const world = new World(seed)
  const lines: string[] = []
  const log = (line: string) => void (line.startsWith('sms ') || !outage.lasts ? lines.push(line) : undefined)
  // By the real clock the server would cut its work elsewhere each time.
  let looks = 0
  const time = { now: () => world.time, steady: () => looks++, after: world.after, pause: async () => {} }
  const surroundings = { ...time, random: world.random, log }
  const core = new Core({ database: ':memory:', world: surroundings })
  const network = new Network(world, core)
  const outage = new Outage(() => network.core)
  const readCode = (account: string) => lines.findLast((line) => line.startsWith(`sms ${account}`))!.slice(-4)
  return { world, core, outage, network, family: new Family(() => network.core, readCode), lines }
}

/** Lets a family live with three phones and one server, and answers with what was wrong in the end. */
export async function simulate(seed: number): Promise<string[]> {
  const { world, outage, network, family, lines } = found(seed)
  const saved: Saved[] = []
  const hearSaved = (version: Saved) => void (isEntry(version) || saved.push(version))
  const leaks = new Leaks(() => network.core)
  const phones: Phone[] = []
  for (const account of world.chance(0.5) ? accounts : accounts.with(2, accounts[0]!)) {
    const name = `phone-${phones.length + 1}`
    const owner = await family.logIn(name, account)
    phones.push(new Phone(world, network, { name, owner, family, startThread, hearSaved }))
  }
  const users = new Users(world, { network, phones, family, outage })
  for (const phone of phones) await phone.open()
  await users.live(100)
  await users.rest()
  // Whoever had joined since the copy was made must be invited again, and tags of one name stay two where one was lost.
  const judged = saved.filter(({ table, word }) => !network.isSetBack || (table !== 'DbCalendarUserIndex' && !word?.startsWith('twin')))
  const faults = await judge({ phones, saved: judged, shared: family.calendar.uuid, isSetBack: network.isSetBack })
  if (!network.isSetBack)
    faults.push(...(await judgeAccountBook(phones)), ...(await judgeTicks(phones, family.calendar, users.ticks)))
  const leaked = [...network.leaks, ...leaks.find(lines)]
  for (const phone of phones) phone.throwAway()
  network.core.close()
  return [...faults, ...leaked, ...lines.filter((line) => !line.startsWith('sms ')), ...unhandled.splice(0)]
}
