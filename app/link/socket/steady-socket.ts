/*
 * Holds one socket open and replaces it when it fails. `connect` runs `open`, which drops the old
 * socket, shakes hands and then starts the silence timer that every message restarts. A failed
 * handshake, a closed socket and too long a silence all end in `lose`, which sets a timer that
 * calls `connect` again. `close` sets the flag that makes both `connect` and `lose` return at
 * once.
 */
import { clock, stopwatch } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { keepAlive } from '#protocol/frames.ts'
import type { Handshake } from '#protocol/handshake.ts'
import { QNWebSocketStatus } from './socket-messages.ts'
import { openSocket, type OpenSocket } from './socket-transport.ts'

const second = 1000
const longestHandshake = 10 * second
/** The server speaks every 25 seconds. */
const longestSilence = 35 * second
const longestPause = 60

interface Ears {
  onStatus(status: QNWebSocketStatus): void
  onText(text: string): void
}

/** One link to the server that comes back by itself until it is closed. */
export class SteadySocket {
  status: QNWebSocketStatus = QNWebSocketStatus.disconnected
  /** The link of this moment; none while it is down. */
  socket?: OpenSocket
  private readonly ears: Ears
  private readonly target: () => [address: string, handshake: Handshake]
  private connecting?: Promise<void>
  /**
   * Losses since the server last spoke. An opened socket alone doesn't reset it, so a server that
   * accepts and hangs up at once still meets growing pauses.
   */
  private failures = 0
  /**
   * Milliseconds since the last sign of life; endless until a first link has opened.
   */
  private silence = () => Infinity
  private isClosed = false
  private cancelReconnect?: Cancel
  private cancelSilence?: Cancel

  /** `target` is asked at each attempt. */
  constructor(target: () => [address: string, handshake: Handshake], ears: Ears) {
    this.target = target
    this.ears = ears
  }

  get isConnected() {
    return this.status === QNWebSocketStatus.connected
  }

  /** Joins an attempt that is under way. After a phone's sleep a dead link still looks live. */
  async connect() {
    const isSilent = this.silence() > longestSilence
    if (this.isClosed || (this.isConnected && !isSilent)) return
    await (this.connecting ??= this.open())
  }

  close() {
    this.isClosed = true
    this.cancelReconnect?.()
    this.drop()
  }

  private async open() {
    // A call made during a pause takes the place of the retry that was waiting.
    this.cancelReconnect?.()
    this.drop()
    this.setStatus(QNWebSocketStatus.connecting)
    const isOpen = await this.shakeHands()
    // Cleared before `lose`, so that the next `connect` starts a new attempt instead of joining
    // this finished one.
    this.connecting = undefined
    if (!isOpen) return this.lose()
    this.noteLife()
    this.setStatus(QNWebSocketStatus.connected)
  }

  private async shakeHands() {
    // The first of opening, closing and time limit decides; a promise ignores later calls of
    // `resolve`.
    const { promise, resolve } = Promise.withResolvers<boolean>()
    const [address, handshake] = this.target()
    const socket = openSocket(address, handshake, {
      onOpen: () => resolve(true),
      onMessage: (text) => this.socket === socket && this.hear(text),
      onClose: () => {
        resolve(false)
        // Before the status is connected, a close only settles the promise and `open` calls
        // `lose`. Afterwards the close has to do so itself, but only for the current socket.
        if (this.isConnected && this.socket === socket) this.lose()
      },
    })
    this.socket = socket
    const cancel = clock.after(longestHandshake, () => resolve(false))
    const isOpen = await promise
    cancel()
    return isOpen
  }

  private hear(text: string) {
    this.failures = 0
    this.noteLife()
    if (text === keepAlive.server) this.socket!.send(keepAlive.client)
    else this.ears.onText(text)
  }

  private noteLife() {
    this.silence = stopwatch()
    this.cancelSilence?.()
    this.cancelSilence = clock.after(longestSilence, () => this.lose())
  }

  private lose() {
    if (this.isClosed) return
    this.drop()
    this.setStatus(QNWebSocketStatus.disconnected)
    // The count goes up after use: 0 gives 1 second, 5 gives 32, and 6 would give 64 but is cut to
    // 60.
    const pause = Math.min(2 ** this.failures++, longestPause)
    this.cancelReconnect = clock.after(pause * second, () => void this.connect())
  }

  private drop() {
    this.cancelSilence?.()
    const { socket } = this
    // Forgotten before it is closed, so that its own `onClose` isn't taken for another loss.
    this.socket = undefined
    socket?.close()
  }

  private setStatus(status: QNWebSocketStatus) {
    if (status === this.status) return
    this.status = status
    this.ears.onStatus(status)
  }
}
