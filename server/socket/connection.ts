import type { Recording } from '../assistant/recording.ts'
import type { Author, Device } from '../server.ts'

/** What goes to a phone: an answer with the request's token, or a push with 0. */
export interface Message {
  response: string
  token: number
  data: unknown
}

/** One phone's open socket, whatever carries it. */
export interface Connection extends Author {
  device: Device
  /** The address by which the phone reaches this server, without a path. */
  origin: string
  /** Posts whose comments the phone has asked for. */
  openPosts: Set<number>
  send(message: Message): void
  /** Those that are being spoken, by their keys. */
  recordings: Map<string, Recording>
}

export const push = (connection: Connection, response: string, data: unknown) =>
  connection.send({ response, token: 0, data })
