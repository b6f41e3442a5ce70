import { fromUtf8, toUtf8 } from './bytes.ts'
import type { Sealed } from './cipher.ts'

/** The server asks with the one text whether the client is there, and the client answers with the other. */
export const keepAlive = { server: 'pong', client: 'ping' } as const

interface RequestFrame extends Sealed {
  token: number
  /** The class name of the payload. */
  request: string
}

/** What a request frame's `data` holds. */
export interface RequestBody {
  request: string
  /** 0 when the request concerns none. */
  calendarId: number
  data: unknown
}

export interface ResponseFrame {
  /** Empty when `data` is the payload itself, or its JSON text. */
  sign: string
  data: unknown
  /** That of the request; 0 for a push. */
  token: number
  /** The class name of the payload. */
  response: string
}

type Fields = Record<string, unknown>

export const writeRequestFrame = ({ sign, data }: Sealed, token: number, request: string) =>
  JSON.stringify({ sign, data, token, request } satisfies RequestFrame)

export function readRequestFrame(text: string): RequestFrame | undefined {
  const { sign, data, token, request } = readFields(text)
  if (!isText(sign) || !isText(data) || !isText(request) || !isWhole(token)) return undefined
  return { sign, data, token, request }
}

export const writeRequestBody = ({ request, calendarId, data }: RequestBody) =>
  toUtf8(JSON.stringify({ request, calendarId, data }))

/** Gives nothing for a body that isn't the frame's own. */
export function readRequestBody(bytes: Uint8Array, frame: RequestFrame): RequestBody | undefined {
  const { request, calendarId, data } = readFields(fromUtf8(bytes))
  return request === frame.request && isWhole(calendarId) ? { request, calendarId, data } : undefined
}

export const writeResponseFrame = ({ sign, data }: Sealed, token: number, response: string) =>
  JSON.stringify({ sign, data, token, response } satisfies ResponseFrame)

export const writeUnsignedFrame = (data: object, token: number, response: string) =>
  JSON.stringify({ sign: '', data, token, response } satisfies ResponseFrame)

export function readResponseFrame(text: string): ResponseFrame | undefined {
  const { sign, data, token = 0, response } = readFields(text)
  return isText(sign) && isText(response) && isWhole(token) ? { sign, data, token, response } : undefined
}

function readFields(text: string): Fields {
  try {
    return Object(JSON.parse(text))
  } catch {
    return {}
  }
}

const isText = (value: unknown) => typeof value === 'string'
const isWhole = (value: unknown): value is number => Number.isSafeInteger(value)
