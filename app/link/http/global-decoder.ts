import { isJsonMap, parseJson, toMap, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { readerNamed, type NamedType } from '#app/base/types.ts'
import { CipherError, decode, type Sealed } from '#protocol/cipher.ts'
import { notices } from '../notices.ts'
import { tellSession } from '../session/session-news.ts'
import { UserSession } from '../session/user-session.ts'
import { NetworkError } from './transport.ts'

const noAnswer = '请求数据失败！'
const unreadable = '解密数据失败！'
const unexpected = '解析数据失败！'

interface Reading {
  /** Errors are shown to the user as soon as they arrive. */
  isDisplayError?: boolean
  /** The session that asked. */
  sessionId?: string
  /** Those that the payload mentions. */
  loadUsers?(payload: string): Promise<void>
}

interface Envelope {
  code: number
  message: string
  data: unknown
}

/** The envelope of every reply. A signed one holds its payload sealed. */
export class GlobalDecoder implements Envelope {
  code: number
  message: string
  readonly data: unknown
  /** The users that the payload mentions are loaded with it. */
  isLoadUsers = true
  private readonly reading: Reading
  private decoded?: Promise<unknown>

  private constructor({ code, message, data }: Envelope, reading: Reading) {
    this.code = code
    this.message = message
    this.data = data
    this.reading = reading
    if (this.isError) this.showError()
  }

  /** Anything else doesn't come from the server, but from a network that wants a log-in first. */
  static fromText(text: string, reading: Reading = {}) {
    const { code, message, data } = toMap(text) ?? {}
    if (!Number.isInteger(code) || typeof message !== 'string') throw new NetworkError(noAnswer)
    return new GlobalDecoder({ code: code as number, message, data }, reading)
  }

  get isError() {
    return this.code === -1
  }

  /** The model that the payload holds under this key. */
  shouldBind<Type extends NamedType>(type: Type, key = type.typeName): Promise<InstanceType<Type>> {
    const read = readerNamed(type.typeName)
    return this.shouldBindWithResponse((payload) => {
      const value = payload[key]
      return isJsonMap(value) ? (read?.(value) as InstanceType<Type>) : undefined
    })
  }

  /** What `read` makes of the whole payload; nothing is an error. */
  async shouldBindWithResponse<T>(read: (payload: JsonMap) => T | undefined | Promise<T | undefined>): Promise<T> {
    const payload = (await this.responseMessage()) as JsonMap
    const result = await attempt(() => read(payload))
    if (result === undefined || result === null) throw new Error(unexpected)
    return result
  }

  /** The decrypted payload; it is decrypted once. */
  async responseMessage(): Promise<unknown> {
    if (this.isError) throw new Error(this.message || noAnswer)
    return (this.decoded ??= this.decode())
  }

  /** What an unsigned reply holds. */
  responseData<T = unknown>(): T {
    if (this.isError) throw new Error(this.message || noAnswer)
    const { data } = this.data as JsonMap
    if (data === undefined || data === null || data === '') throw this.setError('请求数据失败！，数据为空。')
    return data as T
  }

  /** Opens the sealed part, whatever it holds. A seal that doesn't fit means that one side has an old key. */
  async open() {
    const { sign, data, session_id: renewed } = (this.data ?? {}) as JsonMap
    const { sessionId } = this.reading
    if (typeof renewed === 'string' && sessionId) await tellSession({ renewed: { from: sessionId, to: renewed } })
    if (!data) throw this.setError('请求数据失败！，数据为空。')
    if (!sign) throw this.setError('请求数据失败！，签名数据为空 .')
    const { serverPublicKey = '', privateKey = '' } = UserSession.instance
    try {
      return await decode({ sign, data } as Sealed, serverPublicKey, privateKey)
    } catch (error) {
      if (error instanceof CipherError) await tellSession({ staleKey: serverPublicKey })
      throw this.setError(unreadable, error)
    }
  }

  private async decode() {
    const bytes = await this.open()
    const { body } = await attempt(async () => (await import('#protocol/messages.ts')).readResponse(bytes))
    if (this.isLoadUsers) await this.reading.loadUsers?.(body)
    return attempt(() => parseJson(body))
  }

  private setError(message: string, cause?: unknown) {
    Object.assign(this, { code: -1, message })
    this.showError()
    return new Error(message, cause ? { cause } : undefined)
  }

  private showError() {
    const { message, reading } = this
    const isShown = reading.isDisplayError !== false && !message.includes('timeout')
    if (isShown) notices().snackbar('提示', message, { duration: 3000 })
  }
}

/** The user is told in his language, the log says what it was. */
async function attempt<T>(read: () => T | Promise<T>): Promise<T> {
  try {
    return await read()
  } catch (cause) {
    debugLog('A reply could not be read', { error: cause, tag: 'http' })
    throw new Error(unexpected, { cause })
  }
}
