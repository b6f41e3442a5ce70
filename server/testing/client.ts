/*
 * Plays a phone against a running server, over HTTP forms and over a WebSocket. The first exchange
 * goes out open and brings the server's key; calls after it are sealed with that key and the
 * client's own, and so are the socket's requests. Logging in adds a session id, which later posts,
 * slices and sockets carry along. So the order is: open, log in, then upload, download or connect.
 * The socket borrows its sealing from the client and keeps what it hears, so that a test can ask
 * for a message before or after it came.
 */
import { once } from 'node:events'
import { WebSocket } from 'ws'
import { type Bytes, fromUtf8, toBase64url, toUtf8 } from '#protocol/bytes.ts'
import { decode, encode, encodeOpen, generateKeys } from '#protocol/cipher.ts'
import { keepAlive, readResponseFrame, writeRequestBody, writeRequestFrame } from '#protocol/frames.ts'
import {
  Command,
  readBoostrapResponse,
  readResponse,
  writeBoostrapRequest,
  writeRequest,
} from '#protocol/messages.ts'
import { bases, fields, headers, limits, paths } from '#protocol/names.ts'
import { type SpeechFrame, writeSpeechFrame } from '#protocol/speech.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

/** A phone without a screen: speaks to a running server as the app does, for tests and the demo's data. */
export class Client {
  /**
   * Unset until `logIn`; until then `post` leaves the field out of its forms.
   */
  sessionId?: string
  /** Made by the server when it first sees the device. */
  deviceId = 0
  /**
   * Its presence decides how `bootstrap` speaks: without it openly, with it sealed.
   */
  serverKey?: string
  readonly uuid: string
  private readonly address: string
  private readonly keys: Awaited<ReturnType<typeof generateKeys>>

  /** `address` is "http://localhost:8080". */
  static async open(address: string, uuid: string = crypto.randomUUID()) {
    const client = new Client(address, uuid, await generateKeys())
    await client.bootstrap()
    return client
  }

  private constructor(address: string, uuid: string, keys: Awaited<ReturnType<typeof generateKeys>>) {
    this.address = address
    this.uuid = uuid
    this.keys = keys
  }

  /** Gives what the server says of the logged-in user. */
  async bootstrap() {
    // Read once, before the reply sets the field, so that the whole method agrees on whether this
    // is the first exchange.
    const { serverKey } = this
    const command = serverKey ? [] : [Command.SERVER_PUBLIC_KEY]
    const request = writeBoostrapRequest(
      this.uuid,
      '1.0.0+1',
      command,
      serverKey ? {} : { deviceInfo: '{"model":"Test"}' },
    )
    const introduction = {
      [fields.userPublicKey]: toBase64url(toUtf8(this.keys.publicKey)),
      [fields.disableRsa]: 'true',
    }
    const reply = await this.post(paths.boostrap, {
      ...(await (serverKey ? this.seal(request) : encodeOpen(request, this.keys.privateKey))),
      ...(!serverKey && introduction),
    })
    // Must be set before the reply is unsealed below, which already needs this key.
    if (!serverKey) this.serverKey = Buffer.from(reply.server_public_key, 'base64').toString()
    this.deviceId = reply.device_id
    return readBoostrapResponse(await this.unseal(reply)).commandParam.app_user_info
  }

  /** Fails with the server's text. */
  async call(path: string, params: Record<string, string> = {}, file?: Bytes): Promise<Json> {
    const send = await this.prepare(path, params, file)
    const { body } = readResponse(await this.unseal(await send()))
    return JSON.parse(body)
  }

  /** Seals a call, and gives what sends it. */
  async prepare(path: string, params: Record<string, string> = {}, file?: Bytes) {
    // Sealed once, with one timestamp: calling the returned function twice sends the very same
    // sealed request again. The session id, however, is read only when it is sent.
    const sealed = await this.seal(writeRequest(this.uuid, params, Date.now()))
    return () => this.post(path, sealed, file)
  }

  /** `readCode` finds the code that the server has just "sent". */
  async logIn(phone: string, readCode: () => string | Promise<string>) {
    // The code is read only after this has been answered, since the server makes it while handling
    // the request.
    await this.call(paths.sendSms, { phone })
    const reply = await this.call(paths.smsLogin, { phone, sms_code: await readCode() })
    this.sessionId = reply.session_id
    return reply
  }

  /** Uploads rows of several tables and gives them back as they stand, by table. */
  async upload(rows: Record<string, Json[]>): Promise<Record<string, Json[]>> {
    const batches = Object.entries(rows).map(([table, data]) => ({
      table,
      last_id: null,
      upload_files: null,
      data,
    }))
    const { items } = await this.call(paths.sync, { data: JSON.stringify(batches) })
    return Object.fromEntries(items.map((item: Json) => [item.table, item.data]))
  }

  /** Everything of a table that the user may see, page by page. */
  async download(table: string) {
    const rows: Json[] = []
    // `total_number` counts this page too, so a page that holds all of it is the last: with 2,500
    // rows in pages of 1,000 the totals are 2500, 1500 and 500, and 500 > 500 ends the loop. A
    // reply without an item ends it as well, because comparing undefined gives false.
    for (let position = 0, left = true; left;) {
      const param = JSON.stringify({ [table]: position })
      const { items } = await this.call(paths.syncIncremental, { last_update_time: '', param })
      const [item] = items
      rows.push(...(item?.data ?? []))
      position = item?.last_id
      left = item?.total_number > item?.data.length
    }
    return rows
  }

  /** Sends a file as the app does, a large one in slices, and gives its record. */
  async uploadFile(record: Json, file: Bytes): Promise<Json> {
    // A file of exactly one slice still goes whole, together with its record.
    const isLarge = file.length > limits.slice
    // Slices go one after another, each awaited, and the record follows when all have been
    // accepted. A file of two and a half slices takes three rounds; `subarray` stops at the file's
    // end, so the last one is shorter.
    for (let start = 0; isLarge && start < file.length; start += limits.slice)
      await this.uploadSlice(record, file, start)
    const params = { file_info: JSON.stringify(record), is_slice_upload: isLarge ? '1' : '0' }
    return (await this.call(paths.uploadFileInfo, params, isLarge ? undefined : file)).DbFileInfo
  }

  /**
   * Goes past `post`: the body is the raw bytes, not a form, so the session travels in the
   * address. The answer is plain text, and anything but 'ok' throws.
   */
  private async uploadSlice({ user_id, unique_number }: Json, file: Bytes, start: number) {
    const path = `${paths.uploadChunk}${user_id}-${unique_number}?session=${this.sessionId}`
    const reply = await fetch(this.address + bases.api + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/octet-stream', [headers.uploadPosition]: String(start) },
      body: file.subarray(start, start + limits.slice),
    })
    const text = await reply.text()
    if (text !== 'ok') throw new Error(`slice refused: ${text}`)
  }

  async connect() {
    // Replacing only the leading "http" also turns "https" into "wss".
    const webSocket = new WebSocket(`${this.address.replace(/^http/, 'ws')}${bases.api}${paths.socket}`, {
      headers: {
        sessionId: this.sessionId,
        deviceId: this.uuid,
        appVersion: '1.0.0+1',
        webSocketType: 'business',
      },
    })
    // Made before the connection is open, so that its listener is in place when the first message
    // arrives.
    const socket = new ClientSocket(webSocket, {
      seal: (plain) => this.seal(plain),
      unseal: (sealed) => this.unseal(sealed),
    })
    await once(webSocket, 'open')
    return socket
  }

  /**
   * `form` is spread last, so its fields win over the device and session ids. A reply with code -1
   * becomes an error with the server's message; otherwise its `data` is returned, still sealed
   * where the server sealed it.
   */
  private async post(path: string, form: Json, file?: Bytes): Promise<Json> {
    const body = new FormData()
    const named = {
      [fields.deviceId]: this.uuid,
      ...(this.sessionId && { [fields.sessionId]: this.sessionId }),
      ...form,
    }
    for (const [name, value] of Object.entries(named)) body.set(name, value)
    if (file) body.set(fields.file, new Blob([file]), 'file')
    const reply = await fetch(this.address + bases.api + path, { method: 'POST', body })
    const { code, message, data } = (await reply.json()) as Json
    if (code === -1) throw new Error(message)
    return data
  }

  private seal(plain: Uint8Array) {
    // Needs the server's key, so it works only after the first `bootstrap`.
    return encode(new Uint8Array(plain), this.serverKey!, this.keys.privateKey)
  }

  private unseal({ sign, data }: Json) {
    return decode({ sign, data }, this.serverKey!, this.keys.privateKey)
  }
}

interface Heard {
  response: string
  token: number
  data: Json
}

interface Cipher {
  seal(plain: Uint8Array): ReturnType<typeof encode>
  unseal(sealed: Json): Promise<Bytes>
}

class ClientSocket {
  /** Everything that came, in order. */
  readonly heard: Heard[] = []
  readonly webSocket: WebSocket
  private readonly cipher: Cipher
  /**
   * Calls of `next` that are waiting; each is woken once, by the next message, and adds itself
   * again if that didn't fit.
   */
  private readonly listeners = new Set<() => void>()
  private lastToken = 0

  constructor(webSocket: WebSocket, cipher: Cipher) {
    this.webSocket = webSocket
    this.cipher = cipher
    // Unsealing takes a while and could finish out of order; chaining each message to the one
    // before keeps `heard` in the order of arrival.
    let last = Promise.resolve()
    webSocket.on('message', (bytes: Buffer) => (last = last.then(() => this.take(bytes.toString()))))
  }

  /** Gives the token that the answer will carry. */
  async send(request: string, data: Json, calendarId = 0) {
    // Counted up before the first await, so that requests sent at the same time get different
    // tokens.
    const token = ++this.lastToken
    const sealed = await this.cipher.seal(writeRequestBody({ request, calendarId, data }))
    this.webSocket.send(writeRequestFrame(sealed, token, request))
    return token
  }

  async ask(request: string, data: Json, calendarId = 0) {
    // An answer that comes before `next` looks isn't missed, as it stays in `heard`.
    const token = await this.send(request, data, calendarId)
    return this.next((it) => it.token === token)
  }

  speak(frame: SpeechFrame) {
    this.webSocket.send(writeSpeechFrame(frame))
  }

  /** The first message that fits, whether it came already or is still to come. */
  async next(fits: (message: Heard) => boolean): Promise<Heard> {
    // Found messages aren't removed: asking twice with the same test gives the same message. There
    // is no time limit here, so a message that never comes keeps the caller waiting.
    for (;;) {
      const found = this.heard.find(fits)
      if (found) return found
      await new Promise<void>((done) => this.listeners.add(done))
    }
  }

  close() {
    this.webSocket.close()
  }

  private async take(text: string) {
    // Keep-alives are answered at once, unsealed, and don't show up in `heard`.
    if (text === keepAlive.server) return this.webSocket.send(keepAlive.client)
    const frame = readResponseFrame(text)!
    const data = JSON.parse(fromUtf8(await this.cipher.unseal(frame)))
    this.heard.push({ response: frame.response, token: frame.token, data })
    // The message is already in `heard`, so whoever wakes finds it. Waiters go on only after this
    // method has cleared the set, so those that add themselves again aren't lost.
    for (const done of this.listeners) done()
    this.listeners.clear()
  }
}
