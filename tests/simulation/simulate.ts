import { Core } from '#server/core.ts'
import { Crossings } from './crossings.ts'
import { gather } from './family.ts'
import { judge } from './judge.ts'
import { Network } from './network.ts'
import { Phone, type Saved } from './phone.ts'
import { loadCode } from './realm.ts'
import { Users } from './users.ts'
import { World } from './world.ts'

process.env.TZ = 'Asia/Shanghai'

const startThread = await loadCode()
const accounts = ['13800000001', '13800000002', '13800000003']

const unhandled: string[] = []
process.on('unhandledRejection', (error: Error) => {
  const isOfDead = ['The phone is dead', 'database is not open', 'statement has been finalized'].includes(error.message)
  if (!isOfDead) unhandled.push(`Nobody handled ${error.stack}`)
})

/** Lets a family live with three phones and one server, and answers with what was wrong in the end. */
export async function simulate(seed: number): Promise<string[]> {
  const world = new World(seed)
  const log: string[] = []
  const surroundings = { now: () => world.time, after: world.after, random: world.random, log: (line: string) => log.push(line) }
  const core = new Core({ database: ':memory:', world: surroundings })
  const network = new Network(world, core)
  const readCode = (phone: string) => log.findLast((line) => line.startsWith(`sms ${phone}`))!.slice(-4)
  const { calendar, members } = await gather(core, readCode, world.chance(0.5) ? accounts : accounts.with(2, accounts[0]!))
  const saved: Saved[] = []
  const hearSaved = (version: Saved) => void saved.push(version)
  const crossings = new Crossings(core.server)
  const hearStored = crossings.hearStored.bind(crossings)
  const phones = members.map((member) => new Phone(world, network, { ...member, startThread, hearSaved, hearStored }))
  const users = new Users(world, network, phones, calendar)
  for (const phone of phones) await phone.open()
  await users.live(100)
  await users.rest()
  const faults = await judge(phones, saved, crossings.lostWords)
  for (const phone of phones) phone.throwAway()
  core.close()
  return [...faults, ...network.leaks, ...log.filter((line) => !line.startsWith('sms ')), ...unhandled.splice(0)]
}
