import type { Bytes } from '#protocol/bytes.ts'
import { writeHandshake, type Handshake } from '#protocol/handshake.ts'

export interface SocketEars {
  onOpen(): void
  onMessage(text: string): void
  /** Comes once, also when the socket never opened. */
  onClose(): void
}

export interface OpenSocket {
  send(data: string | Bytes): void
  close(): void
}

export type SocketTransport = (address: string, handshake: Handshake, ears: SocketEars) => OpenSocket

/** The values stay out of the address, which servers write into their logs. */
const webTransport: SocketTransport = (address, handshake, { onOpen, onMessage, onClose }) => {
  const socket = new WebSocket(address, writeHandshake(handshake))
  socket.onopen = onOpen
  socket.onmessage = ({ data }) => typeof data === 'string' && onMessage(data)
  socket.onclose = onClose
  return socket
}

let transport = webTransport

export const openSocket: SocketTransport = (...parameters) => transport(...parameters)

/** The sync simulation puts a server of the same process here. */
export function setSocketTransport(other: SocketTransport) {
  transport = other
}
