/*
 * Links a phone's ears with the server through the world's clock. Opening, requests, replies and
 * pulses all go through `carry`, which draws a delay for each, so a later one can overtake an
 * earlier one. Once closed, the line delivers nothing more.
 */
import type { OpenSocket, SocketEars } from '#app/link/socket/socket-transport.ts'
import { fromBase64url, toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { keepAlive, readRequestBody, readRequestFrame, writeResponseFrame } from '#protocol/frames.ts'
import type { Core } from '#server/core.ts'
import type { Line, Network } from './network.ts'

const pulse = 25_000

/** One phone's socket: its frames come late, in another order, or twice, and it ends without network. */
export class SocketLine implements OpenSocket {
  private network: Network
  private line: Line
  private ears: SocketEars
  /**
   * Unset until `open` has run: a request that overtakes the opening is dropped.
   */
  private server?: ReturnType<Core['connect']>
  private isOpen = true
  private cancelPulse = () => {}

  constructor(network: Network, line: Line, ears: SocketEars, asker: { deviceId: string; sessionId: string }) {
    this.network = network
    this.line = line
    this.ears = ears
    this.carry(() => this.open(asker))
  }

  send(text: unknown) {
    const frame = readRequestFrame(String(text))
    if (!frame) return
    // Looked at before the journey, so a private word counts as leaked even if its frame never
    // arrives.
    this.network.inspect(frame.data)
    const body = readRequestBody(fromBase64url(frame.data), frame)
    if (body) this.carry(() => void this.server?.request(frame.token, body))
  }

  /**
   * The flag falls first, so a call that comes back from `server.close` ends at once.
   */
  close = () => {
    if (!this.isOpen) return
    this.isOpen = false
    this.cancelPulse()
    this.server?.close()
    this.network.world.after(10, this.ears.onClose)
  }

  private open({ deviceId, sessionId }: { deviceId: string; sessionId: string }) {
    const { core, world } = this.network
    const device = core.findDevices(deviceId)[0]!
    // The door lets nobody in whose session has ended since.
    if (!core.findUser({ device, sessionId })) return this.close()
    const send = ({ response, token, data }: { response: string; token: number; data: unknown }) => {
      const { weather } = this.network
      // Token 0 belongs to no request; such a frame is never lost here.
      if (token && world.chance(weather.lost)) return
      const sealed = { sign: 'server', data: toBase64url(toUtf8(JSON.stringify(data))) }
      const frame = writeResponseFrame(sealed, token, response)
      for (const _ of world.chance(weather.twice) ? [1, 2] : [1]) this.hear(frame)
    }
    this.server = core.connect({ device, sessionId }, { send, close: this.close })
    this.ears.onOpen()
    this.beat()
  }

  /**
   * Pulses also reveal a lost network on a quiet line, as `carry` checks for it at each arrival.
   */
  private beat = () => {
    this.hear(keepAlive.server)
    this.cancelPulse = this.network.world.after(pulse, this.beat)
  }

  private hear(frame: string) {
    this.carry(() => this.ears.onMessage(frame))
  }

  private carry(arrive: () => void) {
    this.network.world.after(this.network.delay(), () => {
      // Checked on arrival, not on departure: a frame sent online closes the line if the phone is
      // offline when it lands.
      if (!this.line.isOnline()) this.close()
      else if (this.isOpen) arrive()
    })
  }
}
