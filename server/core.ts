import type { RequestBody } from '#protocol/frames.ts'
import type { SpeechFrame } from '#protocol/speech.ts'
import { closedUsersOf, devicesWithUuid, isKnownDevice, noteSignature, registerDevice } from './accounts/devices.ts'
import { endSession, noteUse, ownsSession, userOfSession } from './accounts/sessions.ts'
import { eraseAccount } from './accounts/deletion.ts'
import { pushUsers } from './accounts/profile.ts'
import { userWithId } from './accounts/users.ts'
import { answerTheRest } from './assistant/analyse.ts'
import { Analyses } from './assistant/analyses.ts'
import { invite } from './assistant/invite.ts'
import type { Minds } from './assistant/mind.ts'
import { hear } from './assistant/recording.ts'
import { withoutModel } from './assistant/word-lists.ts'
import { relativesOf } from './calendars/members.ts'
import { Chores } from './chores.ts'
import { pushPost } from './community/open-posts.ts'
import { eraseComments } from './community/posts.ts'
import { Database } from './database/database.ts'
import { addSlice, eraseSlices, fileLength, readFile, readFileName } from './files/file-parts.ts'
import { smallPicture } from './files/small-pictures.ts'
import { sentAtOnce } from './limits.ts'
import { dropQuotes, leaveMessage } from './messages/leave-message.ts'
import { refuseUnless } from './refusal.ts'
import { type Request, requests } from './requests.ts'
import type { Device, Server, Texts } from './server.ts'
import { type Connection, type Message, push } from './socket/connection.ts'
import { answerRequest } from './socket/requests.ts'
import { commit, Feed } from './sync/feed.ts'
import { clearStream, fillStream } from './sync/streams.ts'
import { Tries } from './tries.ts'
import { Turns } from './turns.ts'
import { realWorld, type World } from './world.ts'

interface CoreOptions {
  /** A file, ":memory:", or the database of a core that has ended. */
  database: string | Database
  world?: World
  catalogueFile?: string
  wechatStub?: boolean
  newVersion?: string
  minds?: Minds
}

/** Who asks. */
export interface Asker {
  device: Device
  sessionId?: string
  file?: Uint8Array
  origin?: string
  address?: string
}

export interface Reply {
  payload: unknown
  /** Told beside the reply, whatever it is about. */
  events: Record<string, unknown>
}

/** The whole server without a network: HTTP and web sockets only carry what it takes and gives. */
export class Core {
  readonly server: Server
  private readonly connections = new Set<Connection>()

  constructor({ database, world = realWorld, catalogueFile = '', wechatStub = false, newVersion, minds = withoutModel }: CoreOptions) {
    this.server = {
      world,
      startedAt: Math.floor(world.now()),
      database: typeof database === 'string' ? new Database(database) : database,
      feed: new Feed(),
      tries: new Tries(world),
      turns: new Turns(world),
      chores: new Chores({ eraseAccount, fillStream, clearStream, dropQuotes, eraseComments, eraseSlices }),
      analyses: new Analyses(),
      minds,
      loginCodes: new Map(),
      catalogueFile,
      wechatStub,
      newVersion,
    }
    // Phones ask for what is behind the last position that they got, perhaps from a later copy of these data.
    this.server.database.sql.run`UPDATE sqlite_sequence SET seq = max(seq, ${world.now()}) WHERE name = 'changes'`
    this.server.chores.goOn(this.server)
    answerTheRest(this.server)
  }

  close() {
    this.connections.clear()
    this.server.analyses.cancelAll()
    this.server.database.close()
  }

  /** The first contact of a device, or its next. */
  register(uuid: string, publicKey: string, info = '{}', address = ''): Device {
    const { server } = this
    if (!isKnownDevice(server, uuid, publicKey)) server.tries.count('newDevices', { address })
    return server.database.transaction(() => registerDevice(server, uuid, publicKey, info))
  }

  /** Several may claim the same uuid: the signature says which it is. */
  findDevices(uuid: string) {
    return devicesWithUuid(this.server, uuid)
  }

  /** False for a message that has come before: whoever overheard it sends it again. */
  isNew(device: Device, signature: Uint8Array) {
    return noteSignature(this.server, device, signature)
  }

  /** The phone has logged out. */
  endSession(device: Device) {
    endSession(this.server, device)
  }

  /** The user whose session it is, or nothing when it has ended. */
  findUser({ device, sessionId }: Asker) {
    return userWithId(this.server, userOfSession(this.server, device, sessionId))
  }

  closedUsersOf(device: Device) {
    return closedUsersOf(this.server, device)
  }

  /** Fails with a `Refusal` when the user must be told why. */
  async call(path: string, params: Texts, asker: Asker): Promise<Reply> {
    const { server } = this
    const { device, sessionId, file, origin = '', address = '' } = asker
    const [request, detail] = findRequest(path)
    const userId = userOfSession(server, device, sessionId)
    refuseUnless(userId || request.isOpen, '登录已过期，请重新登录')
    if (userId) noteUse(server, device)
    const isLoggedIn = () => userOfSession(server, device, sessionId) === userId
    await server.turns.take(userId || address)
    refuseUnless(request.isOpen || isLoggedIn(), '登录已过期，请重新登录')
    const call = { server, device, userId, isLoggedIn, params, detail, file, origin, address }
    const payload = await (request.isLong
      ? request.answer(call)
      : commit(server, device.id, () => request.answer(call)))
    const isMeant = request.isOpen || !request.isLong || isLoggedIn()
    refuseUnless(isMeant, '登录已过期，请重新登录')
    return { payload, events: this.eventsFor(device) }
  }

  /** Opens a socket for a session; when that ends, so does the socket. */
  connect({ device, sessionId, origin = '' }: Asker, carrier: Carrier): OpenSocket {
    const { server } = this
    const userId = userOfSession(server, device, sessionId)
    refuseUnless(userId, '登录已过期，请重新登录')
    noteUse(server, device)
    const isLive = () => {
      if (!this.connections.has(connection)) return false
      const hasSession = userOfSession(server, device, sessionId) === userId
      if (!hasSession) carrier.close()
      return hasSession
    }
    const send = (message: Message) => {
      if (isLive()) carrier.send(message)
      else if (!this.connections.has(connection)) this.sendElsewhere(connection, message)
    }
    const connection: Connection = { server, device, userId, origin, openPosts: new Set(), recordings: new Map(), send }
    this.connections.add(connection)
    const pushRows = (data: unknown) => push(connection, 'SyncContextResponse', { data, notification: [] })
    const hearUser = (id: number) => pushUsers(connection, [id])
    const hearNews = (response: string, data: unknown) => push(connection, response, data)
    const hearPost = (id: number, commentIds: number[]) => pushPost(connection, id, commentIds)
    const cancelFeed = server.feed.listen({ userId, deviceId: device.id, hear: pushRows, hearUser, hearNews, hearPost })
    // What changed of people while the phone was away is in no stream.
    pushUsers(connection, [userId, ...relativesOf(server, userId)])
    return {
      userId,
      request: async (token, body) => {
        await server.turns.take(userId)
        if (isLive()) await answerRequest(connection, token, body)
      },
      hear: (frame) => void (isLive() && hear(connection, frame)),
      isLive,
      close: () => {
        cancelFeed()
        this.connections.delete(connection)
      },
    }
  }

  /** The phone has connected anew since it asked. Nobody there knows the question, but answers name their record. */
  private sendElsewhere({ device, userId }: Connection, message: Message) {
    const ofPhone = [...this.connections].filter((it) => it.device.id === device.id && it.userId === userId)
    ofPhone.at(-1)?.send({ ...message, token: 0 })
  }

  /** Sends to every open socket of a user, and says how many there are. A failure waits for his next record, a message is kept. */
  push(userId: number, response: string, data: unknown) {
    const open = [...this.connections].filter((connection) => connection.userId === userId)
    if (response === 'SayContextError') this.server.analyses.failNext(userId)
    else if (response === 'ResponseUnreadMessage') this.leaveMessage(userId, Object(data))
    else {
      const sent = invite({ server: this.server, userId }, response, data) ?? { response, data }
      for (const connection of open) push(connection, sent.response, sent.data)
    }
    return open.length
  }

  /** The phones that the user has in use then ask for what is new. */
  leaveMessage(userId: number, content: Record<string, unknown>) {
    commit(this.server, 0, () => leaveMessage(this.server, userId, content))
  }

  /** Slices come without a device: the session must be one of the file's owner. */
  addSlice(name: string, sessionId: string, start: number, bytes: Uint8Array) {
    const { server } = this
    refuseUnless(this.ownerOf(name, sessionId), '登录已过期，请重新登录')
    server.database.transaction(() => addSlice(server, readFileName(name)!, start, bytes))
  }

  /** The file's owner, or 0 when it isn't his session. */
  ownerOf(name: string, sessionId: string) {
    const key = readFileName(name)
    return key && ownsSession(this.server, key.userId, sessionId) ? key.userId : 0
  }

  findFile(name: string) {
    const key = readFileName(name)
    const length = key && fileLength(this.server, key)
    if (!key || length === undefined) return undefined
    return { length, read: (start: number, end: number) => readFile(this.server, key, start, end, sentAtOnce) }
  }

  /** Nothing when the file is best sent as it is. */
  async findSmallPicture(name: string, size: number) {
    const key = readFileName(name)
    return key && smallPicture(this.server, key, size)
  }

  private eventsFor(device: Device): Record<string, unknown> {
    const row = this.server.analyses.await(device.id)
    if (!row) return {}
    return { wait_voice_record: JSON.stringify({ DbMenstruation: { id: row.rowId, uuid: row.uuid } }) }
  }
}

/** What brings messages to a phone. */
interface Carrier {
  send(message: Message): void
  close(): void
}

/** What a phone does with its socket. */
export interface OpenSocket {
  userId: number
  request(token: number, body: RequestBody): Promise<void>
  hear(frame: SpeechFrame): void
  /** False when its session has ended; then it is closed. */
  isLive(): boolean
  close(): void
}

function findRequest(path: string): [Request, string] {
  const end = path.lastIndexOf('/') + 1
  const request = requests[path] ?? requests[path.slice(0, end)]
  refuseUnless(request, '此功能暂未开放')
  return [request, path.slice(end)]
}
