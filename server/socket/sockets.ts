import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { RawData, WebSocket } from 'ws'
import { WebSocketServer } from 'ws'
import { fromUtf8, toUtf8 } from '#protocol/bytes.ts'
import { CipherError, decode, encode } from '#protocol/cipher.ts'
import { keepAlive, readRequestBody, readRequestFrame, writeResponseFrame } from '#protocol/frames.ts'
import { readHandshake } from '#protocol/handshake.ts'
import { bases, paths } from '#protocol/names.ts'
import { readSpeechFrame } from '#protocol/speech.ts'
import type { Core, OpenSocket } from '../core.ts'
import { originOf } from '../http/body.ts'
import type { Device } from '../server.ts'
import type { Site } from '../site.ts'
import type { Message } from './connection.ts'

const socketPath = bases.api + paths.socket
const pingPause = 25_000
const largestMessage = 8 * 1024 * 1024

/** Carries the core's sockets: seals what goes out, opens what comes in, both in order. */
export class Sockets {
  private readonly acceptor = new WebSocketServer({ noServer: true, maxPayload: largestMessage })
  private readonly site: Site

  constructor(site: Site) {
    this.site = site
  }

  upgrade(req: IncomingMessage, socket: Duplex, head: Buffer) {
    if (new URL(req.url ?? '/', 'http://server').pathname !== socketPath) return false
    const { deviceId, sessionId } = callerOf(req)
    const { core } = this.site
    const device = core.findDevice(deviceId)
    if (!device || !core.findUser({ device, sessionId })) socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    else {
      const asker = { device, sessionId, origin: originOf(req) }
      this.acceptor.handleUpgrade(req, socket, head, (webSocket) => this.open(webSocket, asker))
    }
    return true
  }

  close() {
    for (const webSocket of this.acceptor.clients) webSocket.terminate()
  }

  private open(webSocket: WebSocket, asker: { device: Device; sessionId?: string; origin: string }) {
    const { core } = this.site
    const outgoing = inOrder(core)
    const incoming = inOrder(core)
    const open = core.connect(asker, {
      send: (message) => outgoing(() => this.send(webSocket, message, asker.device)),
      close: () => webSocket.close(),
    })
    const cancelKeepAlive = this.keepAlive(webSocket)
    webSocket.on('message', (data, isBinary) => incoming(() => this.take(open, asker.device, data, isBinary)))
    webSocket.on('error', () => webSocket.terminate())
    webSocket.on('close', () => {
      cancelKeepAlive()
      open.close()
    })
  }

  private async send(webSocket: WebSocket, { response, token, data }: Message, device: Device) {
    const { keys, controls } = this.site
    const sealed = await encode(toUtf8(JSON.stringify(data)), device.publicKey, keys.privateKey)
    const sendFrame = () => webSocket.send(writeResponseFrame(sealed, token, response))
    if (controls) await controls.carry(response, sendFrame, () => {})
    else sendFrame()
  }

  /** A phone that has said nothing since the last question is gone. */
  private keepAlive(webSocket: WebSocket) {
    const { world } = this.site.core.server
    let isThere = true
    webSocket.on('message', () => (isThere = true))
    let cancel = world.after(pingPause, function again() {
      if (!isThere) return webSocket.terminate()
      isThere = false
      webSocket.send(keepAlive.server)
      cancel = world.after(pingPause, again)
    })
    return () => cancel()
  }

  private async take(open: OpenSocket, device: Device, data: RawData, isBinary: boolean) {
    const bytes = new Uint8Array(data as Buffer)
    if (isBinary) {
      const frame = readSpeechFrame(bytes)
      return frame && open.hear(frame)
    }
    const frame = readRequestFrame(fromUtf8(bytes))
    if (!frame) return
    const body = readRequestBody(await decode(frame, device.publicKey, this.site.keys.privateKey), frame)
    if (body) void open.request(frame.token, body)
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
        if (!(error instanceof CipherError)) server.world.log(`socket: ${(error as Error).stack}`)
      }
    })
  }
}
