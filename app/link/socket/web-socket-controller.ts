import { clock } from '#app/base/clock.ts'
import { getEnvironment } from '#app/base/environment.ts'
import { eventBus } from '#app/base/events.ts'
import { writeJson, type JsonMap } from '#app/base/json.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { typeNamed, typeNameOf, type NamedType } from '#app/base/types.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { observe } from '#app/store/row.ts'
import { paths } from '#protocol/names.ts'
import { writeSpeechFrame, type SpeechType } from '#protocol/speech.ts'
import { notices } from '../notices.ts'
import { tellSession } from '../session/session-news.ts'
import { UserSession } from '../session/user-session.ts'
import { Hearers } from './hearers.ts'
import { ReqChangeModel, type RecordChange } from './messages/req-change-model.ts'
import { WebSocketErrorResponse } from './messages/web-socket-error-response.ts'
import { readMessage } from './read-message.ts'
import { QNWebSocketStatus, type Credentials, type OutgoingRequest, type SocketNews, type SocketOrder } from './socket-messages.ts'
import { startSocketWorker, type SocketWorker } from './socket-worker.ts'
import { stayConnected } from './stay-connected.ts'

/** The socket's status has changed. */
export class WebSocketStatusChange {
  readonly status: QNWebSocketStatus

  constructor(status: QNWebSocketStatus) {
    this.status = status
  }
}

/** The page that asks; its calendar is what the request is about. */
interface AskingPage {
  calendar?: { uuid: number; remoteId?: number }
}

interface SendOptions {
  calendarId?: number
  prev?: AskingPage
}

interface Callbacks<Type extends NamedType> {
  /** What a good answer is. */
  expects: Type
  onSuccess(reply: InstanceType<Type>): unknown
  onError?(error: WebSocketErrorResponse): unknown
  onTimeout?(): unknown
  onComplete?(): unknown
}

export interface WebSocketResponse {
  token: number
  payload: object
}

const longestAnswer = 30_000
const restartPause = 5000

/** The page's side of the one socket. It lives as long as the page; only its thread comes and goes. */
export class WebSocketController {
  status: QNWebSocketStatus = QNWebSocketStatus.disconnected
  /** While the app itself sends the user elsewhere, as to the camera, it isn't in the background. */
  isHeld = false
  private isClosed = false
  private worker?: SocketWorker
  private lastToken = 0
  private lastSpeech = 0
  private readonly types = new Hearers<unknown>()
  private readonly errors = new Hearers<unknown>()
  private readonly tokens = new Hearers<number>()
  private static current?: WebSocketController

  static get businessInstance() {
    return (this.current ??= new WebSocketController())
  }

  private constructor() {
    const controller = observe(this)
    UserSession.instance.onChange(() => controller.worker?.post(access()))
    return controller
  }

  get isConnected() {
    return this.status === QNWebSocketStatus.connected
  }

  /** From now on the link is there whenever a user is logged in and the app in use. */
  follow() {
    stayConnected(this)
  }

  /** Answers with the token that the server's answers will carry. */
  send<Type extends NamedType>(request: object, options: SendOptions & Partial<Callbacks<Type>> = {}): OutgoingRequest {
    const { calendarId = options.prev?.calendar?.remoteId ?? 0, expects, onSuccess } = options
    const name = typeNameOf(request)
    if (!name) throw new TypeError('Only registered types can be sent')
    const data = (request as { toJson?(): JsonMap }).toJson?.() ?? request
    const message = { token: ++this.lastToken, request: name, body: writeJson({ request: name, calendarId, data }) }
    if (expects && onSuccess) this.awaitAnswer(message.token, { ...options, expects, onSuccess })
    this.post({ request: message })
    return message
  }

  /** Fails with a `WebSocketErrorResponse`; without an answer of this class there is nothing. */
  sendAsync<Type extends NamedType>(request: object, expects: Type): Promise<InstanceType<Type> | undefined> {
    return new Promise((resolve, reject) => {
      const onComplete = () => resolve(undefined)
      this.send(request, { calendarId: 0, expects, onSuccess: resolve, onError: reject, onComplete })
    })
  }

  /** Sends speech and answers with its token; 0 when the link is down. */
  sendRaw(payload: Uint8Array, type: SpeechType): number {
    if (!this.isConnected) {
      this.requestReconnect()
      notices().snackbar('网络连接', '未连接')
      return 0
    }
    const token = ++this.lastSpeech
    this.post({ speech: writeSpeechFrame({ type, token, payload }), token })
    return token
  }

  /** Tells the server at once what changed in a record that the sync of tables leaves out. */
  changeSyncDb(record: SyncDbInterface, prev?: AskingPage, change?: RecordChange) {
    return this.send(ReqChangeModel.createForSyncDb(record, change), { prev })
  }

  addListener<Type extends NamedType>(type: Type, hear: (message: InstanceType<Type>) => unknown): Cancel {
    return this.types.add(type, hear)
  }

  /** Hears why requests of this class, or with this class as their detail, have failed. */
  addListenerError(type: NamedType, hear: (error: WebSocketErrorResponse) => unknown): Cancel {
    return this.errors.add(type, hear)
  }

  /** Hears every answer to one request, errors too. */
  addListenerToken(token: number, hear: (response: WebSocketResponse) => unknown): Cancel {
    return this.tokens.add(token, hear)
  }

  /** Delivers the object as if it had come from the server. */
  notifyListeners(message: object) {
    this.types.tell(message.constructor, message)
  }

  /** Without a network, failed attempts would only lengthen the pause; its return connects by itself. */
  requestReconnect() {
    if (connectivity.value) this.post({ connect: true })
  }

  onReconnect() {
    if (UserSession.instance.isLogin) this.requestReconnect()
  }

  /** Ends the thread, and with it whatever waits for an answer. */
  onDisconnect() {
    const { worker } = this
    this.worker = undefined
    worker?.end()
    this.setStatus(QNWebSocketStatus.disconnected)
    for (const token of this.tokens.keys()) this.fail(token, new WebSocketErrorResponse({ error: 'Network connection failed' }))
  }

  /** Another window goes on in place of this one. */
  close() {
    this.isClosed = true
    this.onDisconnect()
  }

  private post(order: SocketOrder) {
    if (this.isClosed) return
    this.worker ??= this.startWorker()
    this.worker.post(order)
  }

  private startWorker() {
    const worker = startSocketWorker({
      onNews: (news) => worker === this.worker && this.dispatch(news),
      onDeath: (reason) => worker === this.worker && this.startAgain(reason),
    })
    worker.post(access())
    return worker
  }

  private startAgain(reason: string) {
    debugLog('The thread of the socket has died', { error: reason, tag: 'socket' })
    this.onDisconnect()
    clock.after(restartPause, () => this.onReconnect())
  }

  private dispatch(news: SocketNews) {
    if ('status' in news) this.setStatus(news.status)
    else if ('staleKey' in news) void tellSession(news)
    else if ('error' in news) this.fail(news.token, new WebSocketErrorResponse(news))
    else this.receive(news)
  }

  private setStatus(status: QNWebSocketStatus) {
    if (status === this.status) return
    this.status = status
    const change = new WebSocketStatusChange(status)
    this.notifyListeners(change)
    eventBus.fire(change)
  }

  private receive({ response, token, data }: { response: string; token: number; data: unknown }) {
    const payload = readMessage(response, data)
    if (payload instanceof WebSocketErrorResponse) return this.fail(token, payload)
    this.notifyListeners(payload)
    this.tokens.tell(token, { token, payload })
  }

  private fail(token: number, error: WebSocketErrorResponse) {
    this.errors.tell(error.type ? typeNamed(error.type) : WebSocketErrorResponse, error)
    this.tokens.tell(token, { token, payload: error })
  }

  private awaitAnswer<Type extends NamedType>(token: number, callbacks: Callbacks<Type>) {
    const { expects, onSuccess, onError, onTimeout, onComplete } = callbacks
    const end = () => {
      cancelTimer()
      cancelHearing()
    }
    const cancelTimer = clock.after(longestAnswer, async () => {
      end()
      await onTimeout?.()
      await onComplete?.()
    })
    const cancelHearing = this.addListenerToken(token, async ({ payload }) => {
      end()
      if (payload instanceof WebSocketErrorResponse) await onError?.(payload)
      else if (payload.constructor === expects) await onSuccess(payload as InstanceType<Type>)
      await onComplete?.()
    })
  }
}

function access(): { credentials: Credentials; address: string } {
  const { sessionId = '', uuid, appVersion, privateKey = '', serverPublicKey = '' } = UserSession.instance
  const credentials = { sessionId, deviceId: uuid, appVersion, privateKey, serverPublicKey }
  return { credentials, address: getEnvironment().url.replace(/^http/, 'ws') + paths.socket }
}
