import { randomUUID } from 'node:crypto'
import { DatabaseSync } from 'node:sqlite'
import type { HttpReply, HttpTransport } from '#app/link/http/transport.ts'
import type { SocketTransport } from '#app/link/socket/socket-transport.ts'
import { fromBase64url, fromUtf8, toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { readRequest, writeResponse } from '#protocol/messages.ts'
import { bases, fields, headers } from '#protocol/names.ts'
import { Core } from '#server/core.ts'
import { Database } from '#server/database/database.ts'
import { explain } from '#server/refusal.ts'
import type { Server } from '#server/server.ts'
import { SocketLine } from './socket-line.ts'
import type { World } from './world.ts'

/** How bad the line is; each is a probability. */
export interface Weather {
  /** A request doesn't arrive, or its reply doesn't; on the socket only replies fail to come. */
  lost: number
  /** A pushed message comes twice. */
  twice: number
  /** A message takes many seconds. */
  late: number
}

export interface Line {
  /** The phone has network. */
  isOnline(): boolean
}

/** Carries everything between the phones and the one server. */
export class Network {
  weather: Weather = { lost: 0, twice: 0, late: 0 }
  core: Core
  /** Private words that left a phone. */
  readonly leaks: string[] = []
  readonly world: World
  private sockets: SocketLine[] = []
  private copy!: Database
  isSetBack = false

  constructor(world: World, core: Core) {
    this.world = world
    this.core = core
  }

  /** A new server goes on with the old one's data. */
  restartServer({ database, world }: Pick<Server, 'database' | 'world'> = this.core.server) {
    for (const socket of this.sockets.splice(0)) socket.close()
    this.core = new Core({ database, world })
  }

  /** Of the server's data. */
  keepCopy() {
    const path = `file:${randomUUID()}?mode=memory&cache=shared`
    const file = new DatabaseSync(path)
    this.core.server.database.sql.run`VACUUM INTO ${path}`
    this.copy = new Database(path)
    file.close()
  }

  /** The data are lost, but for the copy. */
  setBackServer() {
    this.isSetBack = true
    const { world } = this.core.server
    this.restartServer({ world: { ...world }, database: this.copy })
    world.log = () => {}
    this.keepCopy()
  }

  http(line: Line): HttpTransport {
    const send = async (path: string, form: FormData): Promise<HttpReply> => {
      await this.travel(line)
      const { database } = this.core.server
      const reply = await this.answer(path, form)
      await this.travel(line)
      if (database !== this.core.server.database) throw new Error('network error')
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
    return (_address, asker, ears) => {
      const socket = new SocketLine(this, line, ears, asker)
      this.sockets.push(socket)
      return socket
    }
  }

  private async answer(path: string, form: FormData): Promise<HttpReply> {
    const text = (name: string) => String(form.get(name) ?? '')
    const device = this.core.findDevices(text(fields.deviceId))[0]!
    const { body } = readRequest(fromBase64url(text(fields.data)))
    this.inspect(text(fields.data), /(secret|whisper) \d+/)
    const file = form.get(fields.file) ? toUtf8('file') : undefined
    try {
      const { payload, events } = await this.core.call(path, body, { device, sessionId: text(fields.sessionId), file })
      const data = toBase64url(writeResponse(JSON.stringify(payload), this.world.time))
      return reply({ code: 0, message: '', data: { sign: 'server', data } }, events)
    } catch (error) {
      return reply({ code: -1, message: explain(error, path, this.core.server.world), data: {} }, {})
    }
  }

  /** Looks at what leaves a phone: the assistant may read whispers, over the socket. */
  inspect(sealed: string, isPrivate = /secret \d+/) {
    const leak = isPrivate.exec(fromUtf8(fromBase64url(sealed)))
    if (leak) this.leaks.push(`${leak[0]} left its phone`)
  }

  private async travel(line: Line) {
    await new Promise<void>((done) => void this.world.after(this.delay(), done))
    if (!line.isOnline() || this.world.chance(this.weather.lost)) throw new Error('network error')
  }

  /** How long a message travels. */
  delay() {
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
