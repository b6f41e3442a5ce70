/*
 * Carries requests, answers and speech between its caller and one `SteadySocket`. `send` fills a
 * queue that a single `sendQueue` loop empties: it connects, seals and sends one request after
 * another. What has left stays in `unanswered` until an answer, a lost link or 30 seconds remove
 * it. Answers pass through `hear` and `open` to `tell`, which also gets status changes and
 * failures. The credentials are read anew for each handshake, sealing and opening, so new ones
 * take effect from the next.
 */
import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { fromUtf8, toUtf8, type Bytes } from '#protocol/bytes.ts'
import { CipherError, decode, encode } from '#protocol/cipher.ts'
import { readResponseFrame, writeRequestFrame, type ResponseFrame } from '#protocol/frames.ts'
import type { Handshake } from '#protocol/handshake.ts'
import type { Credentials, OutgoingRequest, SocketNews } from './socket-messages.ts'
import { SteadySocket } from './steady-socket.ts'

const quickTries = 3
const longestAnswer = 30_000

/** Seals and opens what travels over the socket, both in order, and keeps requests while the link is down. */
export class WebsocketService {
  credentials: Credentials
  private readonly tell: (news: SocketNews) => void
  private readonly link: SteadySocket
  private readonly queue: OutgoingRequest[] = []
  /** They have left, and may be answered on the link that carried them, but on no other. */
  private readonly unanswered = new Map<number, OutgoingRequest>()
  /**
   * Lets only one loop run. A request pushed meanwhile is taken by that loop, which looks at the
   * queue's length again after each step.
   */
  private isSending = false
  /**
   * The end of a chain to which each incoming frame adds its delivery.
   */
  private delivered: Promise<unknown> = Promise.resolve()

  constructor(credentials: Credentials, address: string, tell: (news: SocketNews) => void) {
    this.credentials = credentials
    this.tell = tell
    this.link = new SteadySocket(() => [address, this.handshake()], {
      onStatus: (status) => {
        tell({ status })
        if (!this.link.isConnected) this.failAll([...this.unanswered.values()])
      },
      onText: (text) => this.hear(text),
    })
  }

  connect() {
    return this.link.connect()
  }

  send(request: OutgoingRequest) {
    this.queue.push(request)
    void this.sendQueue()
  }

  /** Speech goes before all requests; later it is of no use. */
  sendRaw(frame: Bytes, token: number) {
    if (this.link.isConnected) this.link.socket!.send(frame)
    else this.tell({ error: 'Raw数据发送失败', token, request: '' })
  }

  close() {
    // What still waits is dropped without a failure being told. A `sendFirst` that is just sealing
    // gives up too, as its request is no longer the first.
    this.queue.length = 0
    this.link.close()
  }

  private handshake(): Handshake {
    const { sessionId, deviceId, appVersion } = this.credentials
    return { sessionId, deviceId, appVersion, webSocketType: 'business' }
  }

  private async sendQueue() {
    if (this.isSending) return
    this.isSending = true
    while (this.queue.length) {
      if (await this.isReachable()) await this.sendFirst()
      else this.failAll(this.queue.splice(0))
    }
    this.isSending = false
  }

  /**
   * Up to three attempts, with a second of sleep before the second and the third. If all fail, the
   * whole queue fails, while the link goes on retrying at its own pace.
   */
  private async isReachable() {
    for (let tries = 0; tries < quickTries && !this.link.isConnected; tries++) {
      if (tries) await clock.sleep(1000)
      await this.link.connect()
    }
    return this.link.isConnected
  }

  /** A request stays first in the queue until it has left, whatever happens to the link meanwhile. */
  private async sendFirst() {
    const [request] = this.queue
    const { socket } = this.link
    const frame = await this.seal(request!)
    // Sealing takes time. If the link was replaced meanwhile, the request stays where it is, and
    // the loop checks the link and seals it again.
    if (socket !== this.link.socket || request !== this.queue[0]) return
    // Removed before the frame is checked, so that a request that can't be sealed fails once and
    // doesn't block those behind it.
    this.queue.shift()
    if (!frame) return this.fail(request!, 'Send failed, please try again later')
    socket!.send(frame)
    this.unanswered.set(request!.token, request!)
    // From then on a lost link no longer reports this request as failed.
    clock.after(longestAnswer, () => this.unanswered.delete(request!.token))
  }

  private async seal({ token, request, body }: OutgoingRequest) {
    const { serverPublicKey, privateKey } = this.credentials
    try {
      return writeRequestFrame(await encode(toUtf8(body), serverPublicKey, privateKey), token, request)
    } catch (error) {
      debugLog(`${request} could not be sealed`, { error, tag: 'socket' })
      return undefined
    }
  }

  private failAll(requests: OutgoingRequest[]) {
    for (const request of requests) this.fail(request, 'Network connection failed')
  }

  private fail({ token, request }: OutgoingRequest, error: string) {
    this.unanswered.delete(token)
    this.tell({ error, token, request })
  }

  /** Frames are opened side by side, but delivered in the order in which they came. */
  private hear(text: string) {
    const frame = readResponseFrame(text)
    if (!frame) return
    // Done on arrival, before the opening, so that a link lost in between doesn't report an
    // answered request as failed.
    this.unanswered.delete(frame.token)
    const opened = this.open(frame)
    this.delivered = this.delivered.then(async () => {
      const data = await opened
      // A failed opening gives `undefined`: no answer is told, but the chain goes on to the later
      // frames.
      if (data !== undefined) this.tell({ response: frame.response, token: frame.token, data })
    })
  }

  private async open({ sign, data, response }: ResponseFrame) {
    if (!sign) return data
    const { serverPublicKey, privateKey } = this.credentials
    try {
      return fromUtf8(await decode({ sign, data: String(data) }, serverPublicKey, privateKey))
    } catch (error) {
      debugLog(`${response} could not be opened`, { error, tag: 'socket' })
      // This is the key the opening began with, even if the credentials have changed during the
      // wait.
      if (error instanceof CipherError) this.tell({ staleKey: serverPublicKey })
      return undefined
    }
  }
}
