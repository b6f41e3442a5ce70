import type { IncomingMessage } from 'node:http'
import { BlockList } from 'node:net'
import { bodies, bodiesAtOnce } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Texts } from '../server.ts'
import type { Turns } from '../turns.ts'
import { readForm } from './form.ts'

/** What requests hold in memory. When it is too much, the one that is being read for longest is cut off. */
class Crowd {
  private readonly held = new Map<Visit, number>()
  private bytes = 0
  private readonly most: number

  constructor(most: number) {
    this.most = most
  }

  hold(visit: Visit, bytes: number) {
    this.bytes += bytes - (this.held.get(visit) ?? 0)
    this.held.set(visit, bytes)
    for (const first of this.held.keys()) {
      if (this.bytes <= this.most) return
      if (!first.req.complete) first.cut()
    }
  }

  release(visit: Visit) {
    this.bytes -= this.held.get(visit) ?? 0
    this.held.delete(visit)
  }
}

const strangers = new Crowd(bodiesAtOnce.strangers)
const members = new Crowd(bodiesAtOnce.members)

/** One request that came in: from where, and what it brings. */
export class Visit {
  readonly origin: string
  readonly address: string
  /** The user, or the address of a stranger. */
  sender: string | number
  readonly req: IncomingMessage
  private readonly turns: Turns

  constructor(req: IncomingMessage, turns: Turns) {
    this.req = req
    this.turns = turns
    this.origin = originOf(req)
    this.address = this.sender = addressOf(req)
  }

  /** `findUser` knows whose session it begins with, if any. */
  async readForm(findUser: (fields: Texts) => number) {
    const type = this.req.headers['content-type']
    return readForm(await this.readBody((head) => findUser(readForm(head, type).fields)), type)
  }

  /**
   * What is too large is cut off; only a user may send much, and says at the beginning who he is. Whatever is done with
   * a request, its sender's turn has come: a stranger has one with all others from his address.
   */
  async readBody(findUser: (head: Buffer) => number) {
    const parts: Buffer[] = []
    let [length, most, crowd] = [0, bodies.stranger, strangers]
    for await (const part of this.req as AsyncIterable<Buffer>) {
      parts.push(part)
      length += part.length
      if (length > most && crowd === strangers && findUser(Buffer.concat(parts))) {
        strangers.release(this)
        ;[most, crowd] = [bodies.member, members]
      }
      refuseUnless(length <= most, '内容过大')
      crowd.hold(this, length)
    }
    strangers.release(this)
    const head = Buffer.concat(parts, Math.min(length, bodies.stranger))
    this.sender = findUser(head) || this.address
    await this.turns.take(this.sender)
    return Buffer.concat(parts)
  }

  /** Nobody waits for an answer any more. */
  get isBroken() {
    return this.req.destroyed && !this.req.complete
  }

  cut() {
    this.req.destroy()
    this.end()
  }

  end() {
    strangers.release(this)
    members.release(this)
  }
}

/** Where the phone reaches this server; behind a proxy the proxy knows. */
export function originOf({ headers }: IncomingMessage) {
  const { 'x-forwarded-proto': protocol = 'http', 'x-forwarded-host': host = headers.host } = headers
  return `${protocol}://${host}`
}

const nearby = new BlockList()
for (const [net, bits] of [['127.0.0.0', 8], ['10.0.0.0', 8], ['172.16.0.0', 12], ['192.168.0.0', 16]] as const)
  nearby.addSubnet(net, bits)
nearby.addAddress('::1', 'ipv6')

/** Only a proxy nearby is believed: anybody can send its header. */
export function addressOf({ socket, headers }: IncomingMessage) {
  const { remoteAddress = '', remoteFamily = 'IPv4' } = socket
  const isNearby = nearby.check(remoteAddress, remoteFamily === 'IPv6' ? 'ipv6' : 'ipv4')
  const forwarded = isNearby && headers['x-forwarded-for']
  return householdOf(forwarded ? String(forwarded).split(',').at(-1)!.trim() : remoteAddress)
}

/** A household has one IPv4 address, or all IPv6 addresses with the same first four groups. */
function householdOf(address: string) {
  const plain = address.replace(/^::ffff:/, '')
  if (!plain.includes(':')) return plain
  return [...plain.split('::')[0]!.split(':'), 0, 0, 0, 0].slice(0, 4).join(':')
}
