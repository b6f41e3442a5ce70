import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type RawData, type WebSocket, WebSocketServer } from 'ws'
import { fromBase64url, fromUtf8, toUtf8 } from '#protocol/bytes.ts'
import { CipherError, decode, encode } from '#protocol/cipher.ts'
import { keepAlive, readRequestBody, readRequestFrame, writeResponseFrame } from '#protocol/frames.ts'
import { readHandshake } from '#protocol/handshake.ts'
import { bases, paths } from '#protocol/names.ts'
import { readSpeechFrame } from '#protocol/speech.ts'
import type { Core, OpenSocket } from '../core.ts'
import { oneOfEach } from '../http/at-once.ts'
import { originOf } from '../http/visit.ts'
import { answeredAtOnce, messageCharacters, socketMessage, socketsOfDevice, socketsOfUser, texts, unreadBySocket } from '../limits.ts'
import { traceOf } from '../refusal.ts'
import type { Device } from '../server.ts'
import type { Site } from '../site.ts'
import { sleep } from '../world.ts'
import type { Message } from './connection.ts'

const socketPath = bases.api + paths.socket
const pingPause = 25_000
const shortAnswer = 100

interface Owner {
  deviceId: number
  userId: number
}

/** Carries the core's sockets: seals what goes out, opens what comes in, both in order. */
export class Sockets {
  private readonly acceptor = new WebSocketServer({ noServer: true, maxPayload: socketMessage })
  /** Whose they are. */
  private readonly owners = new Map<WebSocket, Owner>()
  /** One after the other: the long answers to all that somebody asks at once would fill the memory. */
  private readonly asking = oneOfEach()
  /** Bytes of each user's questions that aren't answered yet. */
  private readonly underWay = new Map<number, number>()
  private readonly site: Site

  constructor(site: Site) {
    this.site = site
  }

  upgrade(req: IncomingMessage, socket: Duplex, head: Buffer) {
    if (req.url?.split('?')[0] !== socketPath) return false
    const { deviceId, sessionId } = callerOf(req)
    const { core } = this.site
    const device = core.findDevices(deviceId).find((device) => core.findUser({ device, sessionId }))
    if (!device) socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n', () => socket.destroy())
    else {
      const asker = { device, sessionId, origin: originOf(req) }
      this.acceptor.handleUpgrade(req, socket, head, (webSocket) => this.accept(webSocket, asker))
    }
    return true
  }

  close() {
    for (const webSocket of this.acceptor.clients) webSocket.terminate()
  }

  private accept(webSocket: WebSocket, asker: { device: Device; sessionId?: string; origin: string }) {
    const { core } = this.site
    const outgoing = inOrder(core)
    const incoming = inOrder(core)
    const isSent = () => outgoing(() => {})
    const open = core.connect(asker, {
      // Turns of their own: what others do must not hold up what he asks for.
      send: (message) =>
        void outgoing(async () => {
          await core.server.turns.take(`to ${open.userId}`)
          await this.send(webSocket, message, asker.device)
        }),
      close: () => webSocket.close(),
    })
    const owner = { deviceId: asker.device.id, userId: open.userId }
    this.closeOldest(socketsOfDevice, ({ deviceId }) => deviceId === owner.deviceId)
    this.closeOldest(socketsOfUser, ({ userId }) => userId === owner.userId)
    this.owners.set(webSocket, owner)
    const cancelKeepAlive = this.keepAlive(webSocket, open)
    let waiting = 0
    webSocket.on('message', (data, isBinary) => {
      waiting++
      webSocket.pause()
      // One read can bring thousands of messages: the next ones come when all of these are done.
      const goOn = () => void (--waiting || webSocket.resume())
      void incoming(() => this.take(open, asker.device, data, isBinary, isSent).finally(goOn))
    })
    webSocket.on('error', () => webSocket.terminate())
    webSocket.on('close', () => {
      cancelKeepAlive()
      open.close()
      this.owners.delete(webSocket)
    })
  }

  private closeOldest(most: number, isMeant: (owner: Owner) => boolean) {
    const others = [...this.owners].filter(([, owner]) => isMeant(owner))
    if (others.length < most) return
    const [oldest] = others[0]!
    this.owners.delete(oldest)
    oldest.terminate()
  }

  private async send(webSocket: WebSocket, { response, token, data }: Message, device: Device) {
    if (webSocket.readyState !== webSocket.OPEN) return
    // Whoever asks and never reads would fill the memory; a phone that lags behind so far fetches the rest when it is back.
    if (webSocket.bufferedAmount > unreadBySocket) return webSocket.terminate()
    const { keys, controls } = this.site
    const sealed = await encode(toUtf8(JSON.stringify(data)), device.publicKey, keys.privateKey)
    const sendFrame = () => webSocket.send(writeResponseFrame(sealed, token, response))
    if (controls) await controls.carry(response, sendFrame, () => {})
    else sendFrame()
  }

  /** A phone that has said nothing since the last question is gone. One whose session has ended learns of it. */
  private keepAlive(webSocket: WebSocket, open: OpenSocket) {
    const { world } = this.site.core.server
    let isThere = true
    webSocket.on('message', () => (isThere = true))
    let cancel = world.after(pingPause, function again() {
      if (!isThere) return webSocket.terminate()
      if (!open.isLive()) return
      isThere = false
      webSocket.send(keepAlive.server)
      cancel = world.after(pingPause, again)
    })
    return () => cancel()
  }

  private async take(open: OpenSocket, device: Device, data: RawData, isBinary: boolean, isSent: () => Promise<void>) {
    const { core, keys } = this.site
    await core.server.turns.take(`from ${open.userId}`)
    const bytes = new Uint8Array(data as Buffer)
    if (isBinary) {
      const frame = readSpeechFrame(bytes)
      if (frame) open.hear(frame)
      return isSent()
    }
    const frame = readRequestFrame(fromUtf8(bytes))
    if (!frame) return
    const plain = await decode(frame, device.publicKey, keys.privateKey, texts.record)
    if (fromUtf8(plain).length > messageCharacters) return
    const body = readRequestBody(plain, frame)
    if (!body || !core.isNew(device, fromBase64url(frame.sign))) return
    await this.asking(open.userId, async () => {
      await this.answered(open.userId, plain.length, open.request(frame.token, body))
      await isSent()
    })
  }

  /** Waits for the answer, but not long: then others go on, unless much is being answered already. */
  private async answered(userId: number, length: number, answer: Promise<void>) {
    const underWay = (this.underWay.get(userId) ?? 0) + length
    this.underWay.set(userId, underWay)
    const end = answer.finally(() => {
      const left = this.underWay.get(userId)! - length
      if (left) this.underWay.set(userId, left)
      else this.underWay.delete(userId)
    })
    await (underWay > answeredAtOnce ? end : Promise.race([end, sleep(this.site.core.server.world, shortAnswer)]))
  }
}

function callerOf({ headers }: IncomingMessage) {
  const offered = readHandshake(headers['sec-websocket-protocol'] ?? '')
  return offered ?? { deviceId: String(headers.deviceid ?? ''), sessionId: String(headers.sessionid ?? '') }
}

/** Runs one after another; what can't be read is dropped, as the phone does. */
function inOrder({ server }: Core) {
  let last = Promise.resolve()
  return (work: () => unknown) => {
    last = last.then(async () => {
      try {
        await work()
      } catch (error) {
        if (!(error instanceof CipherError)) server.world.log(`socket: ${traceOf(error)}`)
      }
    })
    return last
  }
}
