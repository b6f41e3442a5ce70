/*
 * Takes a call from plain texts to a decoder for the reply. postForMessage waits for the server's
 * key and fires network events around the call, while a background call skips both. The parameters
 * are then written into a request, sealed with the session's keys and sent as a form together with
 * any files. The reply's events fire first, then its envelope is parsed; the payload stays sealed
 * until the caller asks the decoder for it.
 */
import { clock } from '#app/base/clock.ts'
import { getEnvironment } from '#app/base/environment.ts'
import { eventBus } from '#app/base/events.ts'
import { NetworkStatusEvent, NetworkStatusEventType } from '#app/data/app-events/network-status-event.ts'
import { encode } from '#protocol/cipher.ts'
import { UserSession } from '../session/user-session.ts'
import { formOf } from './form.ts'
import { GlobalDecoder } from './global-decoder.ts'
import { loadMentionedUsers } from './mentioned-users.ts'
import { appHeaders, requestHeaders } from './request-headers.ts'
import { fireServerEvents } from './server-events.ts'
import { waitForServerKey } from './server-key.ts'
import { NetworkError, sendHttp, type HttpReply, type HttpRequest } from './transport.ts'

export type Texts = Record<string, string>

export interface CallOptions {
  /** Milliseconds, in place of the provider's. */
  timeout?: number
  headers?: Texts
  uploadFile?: Record<string, File>
  /** Hears from 0 to 100. */
  uploadProgress?(percent: number): void
  /** No page waits for the answer: nothing is shown, and without the server's key the call fails at once. */
  isBackground?: boolean
  /** What the server refuses isn't shown by itself. */
  isQuiet?: boolean
  /**
   * Set to false by the call that loads mentioned users, so that its own reply doesn't start
   * another such load.
   */
  isLoadUsers?: boolean
}

/** Signs, sends and reads the calls to one address of the server. */
export class BaseProvider {
  protected timeout = 30_000

  protected get baseUrl() {
    return getEnvironment().url
  }

  /** Fails with a text that can be shown. */
  async postForMessage(path: string, parameters: Texts = {}, options: CallOptions = {}): Promise<GlobalDecoder> {
    if (options.isBackground) return this.call(path, parameters, options)
    const tell = (type: NetworkStatusEventType) => eventBus.fire(new NetworkStatusEvent(type))
    tell(NetworkStatusEventType.start)
    try {
      await waitForServerKey()
      // As options is spread last, a caller's own uploadProgress takes the place of the progress
      // event.
      return await this.call(path, parameters, { uploadProgress: () => tell(NetworkStatusEventType.progress), ...options })
    } finally {
      // Fires after a failure too, so each start is followed by an end.
      tell(NetworkStatusEventType.end)
    }
  }

  /** Reads what anyone may read. */
  async getPublicRequest(path: string) {
    const reply = await this.send(path, { method: 'GET', headers: appHeaders(), timeout: 5000 })
    return readReply(reply)
  }

  protected async send(path: string, request: Omit<HttpRequest, 'url'>) {
    const reply = await sendHttp({ url: this.baseUrl + path, ...request })
    // Stricter than the greeting, which takes 200 to 299: here a 204 fails as well.
    if (reply.status !== 200) throw new NetworkError(`网络请求失败 ${reply.statusText}`)
    return reply
  }

  private async call(path: string, parameters: Texts, options: CallOptions) {
    // isQuiet follows isBackground unless it is given: a background call shows no errors, but with
    // isQuiet false it does.
    const { timeout = this.timeout, headers, uploadFile, uploadProgress, isBackground, isQuiet = isBackground, isLoadUsers = true } = options
    // Read before anything is awaited, so that a renewed session id in the reply is reported for
    // the session that was current when the call began.
    const { sessionId } = UserSession.instance
    const reply = await this.send(path, {
      headers: { ...headers, ...requestHeaders('request') },
      body: await signedForm(parameters, uploadFile),
      timeout,
      onUploadProgress: uploadProgress,
    })
    // A plain provider, so an address or timeout that a subclass sets doesn't apply to loading
    // users.
    const loadUsers = (payload: string) => loadMentionedUsers(payload, new BaseProvider())
    // Setting the flag after construction is early enough, because the decoder reads it only when
    // the payload is decoded.
    return Object.assign(readReply(reply, { sessionId, isDisplayError: !isQuiet, loadUsers }), { isLoadUsers })
  }
}

function readReply(reply: HttpReply, reading?: Parameters<typeof GlobalDecoder.fromText>[1]) {
  fireServerEvents(reply)
  return GlobalDecoder.fromText(reply.text, reading)
}

async function signedForm(parameters: Texts, files: Record<string, File> = {}) {
  const { uuid, serverPublicKey, privateKey } = await UserSession.instance.withKeys()
  if (!serverPublicKey) throw new NetworkError('网络尚未链接，请稍候..')
  const { writeRequest } = await import('#protocol/messages.ts')
  const request = writeRequest(uuid, parameters, clock.now())
  // Files are added beside the sealed fields and are not part of what encode seals.
  return formOf({ ...(await encode(request, serverPublicKey, privateKey)), ...files })
}
