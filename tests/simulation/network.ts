import type { HttpReply, HttpTransport } from '#app/link/http/transport.ts'
import type { SocketTransport } from '#app/link/socket/socket-transport.ts'
import { fromBase64url, fromUtf8, toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { keepAlive, readRequestBody, readRequestFrame, writeResponseFrame } from '#protocol/frames.ts'
import { readRequest, writeResponse } from '#protocol/messages.ts'
import { bases, fields, headers } from '#protocol/names.ts'
import { Core } from '#server/core.ts'
import { explain } from '#server/refusal.ts'
import type { World } from './world.ts'

/** How bad the line is; each is a probability. */
export interface Weather {
  /** A request doesn't arrive, or its reply doesn't. */
  lost: number
  /** A pushed message comes twice. */
  twice: number
  /** A message takes many seconds. */
  late: number
}

interface Line {
  /** The phone has network. */
  isOnline(): boolean
}

const open = (data: string) => fromBase64url(data)
const seal = (text: Uint8Array<ArrayBuffer>) => ({ sign: 'server', data: toBase64url(text) })

/** Carries everything between the phones and the one server. */
export class Network {
  weather: Weather = { lost: 0, twice: 0, late: 0 }
  core: Core
  /** Private words that left a phone. */
  readonly leaks: string[] = []
  private world: World
  private sockets = new Set<() => void>()

  constructor(world: World, core: Core) {
    this.world = world
    this.core = core
  }

  /** A new server goes on with the old one's data. */
  restartServer() {
    const { database, world } = this.core.server
    for (const end of [...this.sockets]) end()
    this.core = new Core({ database, world })
  }

  http(line: Line): HttpTransport {
    const send = async (path: string, form: FormData): Promise<HttpReply> => {
      await this.travel(line)
      const reply = await this.answer(path, form)
      await this.travel(line)
      return reply
    }
    return {
      send: ({ url, body }, signal) => {
        const aborted = new Promise<never>((_, fail) => (signal.onabort = () => fail(signal.reason)))
        return Promise.race([send(url.split(bases.api)[1]!, body as FormData), aborted])
      },
    }
  }

  socket(line: Line): SocketTransport {
    return (_address, { deviceId, sessionId }, ears) => {
      const { world, core } = this
      let isOpen = true
      const end = () => {
        if (!isOpen) return
        isOpen = false
        this.sockets.delete(end)
        cancelPulse()
        server?.close()
        world.after(10, ears.onClose)
      }
      const hear = (text: string) => world.after(this.delay(), () => (line.isOnline() ? isOpen && ears.onMessage(text) : end()))
      const pulse = () => {
        hear(keepAlive.server)
        cancelPulse = world.after(25_000, pulse)
      }
      let cancelPulse = () => {}
      this.sockets.add(end)
      let server: ReturnType<Core['connect']> | undefined
      world.after(this.delay(), () => {
        if (!isOpen || !line.isOnline()) return end()
        const send = ({ response, token, data }: { response: string; token: number; data: unknown }) => {
          const frame = writeResponseFrame(seal(toUtf8(JSON.stringify(data))), token, response)
          hear(frame)
          if (world.chance(this.weather.twice)) hear(frame)
        }
        server = core.connect({ device: core.findDevice(deviceId)!, sessionId }, { send, close: end })
        ears.onOpen()
        pulse()
      })
      return {
        close: end,
        send: (text) => {
          const frame = readRequestFrame(String(text))
          if (frame) this.inspect(frame.data)
          const body = frame && readRequestBody(open(frame.data), frame)
          if (body) world.after(this.delay(), () => (line.isOnline() ? void server?.request(frame.token, body) : end()))
        },
      }
    }
  }

  private async answer(path: string, form: FormData): Promise<HttpReply> {
    const text = (name: string) => String(form.get(name) ?? '')
    const device = this.core.findDevice(text(fields.deviceId))!
    const { body } = readRequest(open(text(fields.data)))
    this.inspect(text(fields.data))
    try {
      const { payload, events } = await this.core.call(path, body, { device, sessionId: text(fields.sessionId) })
      const data = seal(writeResponse(JSON.stringify(payload), this.world.time))
      return reply({ code: 0, message: '', data }, events)
    } catch (error) {
      return reply({ code: -1, message: explain(error, path, this.core.server.world), data: {} }, {})
    }
  }

  private inspect(sealed: string) {
    const leak = /secret \d+/.exec(fromUtf8(open(sealed)))
    if (leak) this.leaks.push(`${leak[0]} left its phone`)
  }

  private async travel(line: Line) {
    await new Promise<void>((done) => void this.world.after(this.delay(), done))
    if (!line.isOnline() || this.world.chance(this.weather.lost)) throw new Error('network error')
  }

  private delay() {
    const { world, weather } = this
    return world.chance(weather.late) ? world.below(20_000) : 10 + world.below(300)
  }
}

const reply = (envelope: object, events: object): HttpReply => ({
  status: 200,
  statusText: 'OK',
  header: (name) => (name === headers.event && Object.keys(events).length ? JSON.stringify(events) : null),
  text: JSON.stringify(envelope),
})
