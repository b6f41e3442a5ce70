import type { EnumOf } from '#app/base/enums.ts'
import type { Bytes } from '#protocol/bytes.ts'

export const QNWebSocketStatus = {
  connecting: 'connecting',
  connected: 'connected',
  disconnected: 'disconnected',
} as const
export type QNWebSocketStatus = EnumOf<typeof QNWebSocketStatus>

/** What the socket's worker must know of the session. */
export interface Credentials {
  sessionId: string
  /** This installation's uuid. */
  deviceId: string
  appVersion: string
  privateKey: string
  serverPublicKey: string
}

export interface OutgoingRequest {
  token: number
  request: string
  /** The JSON text that the server gets. */
  body: string
}

/** What the page tells the socket's worker. */
export type SocketOrder =
  | { credentials: Credentials; address: string }
  | { request: OutgoingRequest }
  | { speech: Bytes; token: number }
  /** Connect now, if the link is down or seems so. */
  | { connect: true }

/** What the worker tells the page. */
export type SocketNews =
  | { status: QNWebSocketStatus }
  | { response: string; token: number; data: unknown }
  /** The request with this token will get no answer. */
  | { error: string; token: number; request: string }
  /** With this key the server's messages can't be read. */
  | { staleKey: string }
