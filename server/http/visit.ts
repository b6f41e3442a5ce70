import type { IncomingMessage } from 'node:http'
import { BlockList } from 'node:net'
import { type Bytes, join } from '#protocol/bytes.ts'
import { fields } from '#protocol/names.ts'
import { bodies, bodiesAtOnce } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Texts } from '../server.ts'

export interface Form {
  fields: Texts
  file?: Uint8Array
}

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
  readonly req: IncomingMessage

  constructor(req: IncomingMessage) {
    this.req = req
    this.origin = originOf(req)
    this.address = addressOf(req)
  }

  /** A long form must begin with a session, and `isMember` know it. It is taken apart when `begin` says so. */
  async readForm(isMember: (fields: Texts) => boolean, begin?: (fields: Texts) => Promise<void>): Promise<Form> {
    const body = await this.readBody((head) => isMember(firstFields(head)))
    await begin?.(firstFields(Buffer.from(body.buffer, body.byteOffset, Math.min(body.length, 2000))))
    const form = await this.parse(body)
    const texts = [...form].filter((field): field is [string, string] => typeof field[1] === 'string')
    const file = form.get(fields.file)
    return { fields: Object.fromEntries(texts), ...(file instanceof File && { file: await file.bytes() }) }
  }

  /** What is too large is cut off. */
  async readBody(isMember: (head: Buffer) => boolean) {
    const parts: Buffer[] = []
    let [length, most, crowd] = [0, bodies.stranger, strangers]
    for await (const part of this.req as AsyncIterable<Buffer>) {
      parts.push(part)
      length += part.length
      if (length > most && crowd === strangers && isMember(Buffer.concat(parts))) {
        strangers.release(this)
        ;[most, crowd] = [bodies.member, members]
      }
      refuseUnless(length <= most, '内容过大')
      crowd.hold(this, length)
    }
    strangers.release(this)
    return join(parts)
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

  /** Phones say "content-encoding: gzip", which isn't true of the form itself. */
  private async parse(body: Bytes) {
    const headers = { 'content-type': this.req.headers['content-type'] ?? '' }
    const form = await new Response(body, { headers }).formData().catch(() => undefined)
    refuseUnless(form, '无法识别的请求')
    return form
  }
}

/** The short texts at the beginning of a form whose rest is still to come. */
function firstFields(head: Buffer): Texts {
  const found = head.toString('latin1').matchAll(/name="(\w+)"\r\n\r\n([^\r\n]{1,200})\r\n/g)
  return Object.fromEntries(Array.from(found, ([, name, value]) => [name!, value!]))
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
