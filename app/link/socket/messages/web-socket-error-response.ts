import { toBoolean, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { readerNamed, registerType } from '#app/base/types.ts'

interface Content {
  error: string
  /** What failed. */
  request?: string
  /** The class of the detail, or of the request that failed. */
  type?: string
  data?: unknown
  isRefusal?: boolean
  isFault?: boolean
}

/** The answer to a request that could not be sent or was refused. */
export class WebSocketErrorResponse {
  static readonly typeName = 'WebSocketErrorResponse'
  readonly error: string
  readonly request: string
  readonly type: string
  readonly data: unknown
  /** The server has said it; otherwise the link has failed. */
  readonly isRefusal: boolean
  /** The server has failed, and may do it the next time. */
  readonly isFault: boolean

  constructor({ error, request = '', type = '', data, isRefusal = false, isFault = false }: Content) {
    this.error = error
    this.request = request
    this.type = type
    this.data = data
    this.isRefusal = isRefusal
    this.isFault = isFault
  }

  static fromJson({ error, request, type, data, is_fault }: JsonMap) {
    if (typeof error !== 'string') throw new TypeError('An error without its text')
    const content = { error, request: toText(request), type: toText(type), isRefusal: true, isFault: toBoolean(is_fault) }
    return new WebSocketErrorResponse({ ...content, data: detailOf(content.type || content.request, data) })
  }

  toJson(): JsonMap {
    const { error, request, data, type } = this
    return { error, request, data, type }
  }

  toString() {
    return `WebSocketErrorResponse{error: ${this.error}, request: ${this.request}, type: ${this.type}, data: ${this.data}}`
  }
}
registerType(WebSocketErrorResponse)

/** The detail as the object that it describes, when the app knows its class. */
export function detailOf(name: string | undefined, data: unknown): unknown {
  const read = name && readerNamed(name)
  if (!read) return data
  const json = toMap(data)
  return json && read(json)
}
