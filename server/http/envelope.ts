import type { ServerResponse } from 'node:http'
import { headers } from '#protocol/names.ts'
import { unreadAnswers } from '../limits.ts'

export interface Envelope {
  code: 0 | -1
  message: string
  data: Record<string, unknown>
}

export interface Answer {
  /** Phones take any but 200 for a broken line. */
  status?: number
  envelope: Envelope
  events?: Record<string, unknown>
}

export const success = (data: Envelope['data']): Envelope => ({ code: 0, message: '', data })

/** Phones show the text. */
export const failure = (message: string): Envelope => ({ code: -1, message, data: {} })

/** The very same message came before. When a line breaks, browsers send it again by themselves: it was no attack. */
export const repeated: Answer = { status: 409, envelope: failure('') }

export function send(res: ServerResponse, reader: string | number, { status = 200, envelope, events = {} }: Answer) {
  // He has hung up.
  if (res.destroyed) return
  const eventHeader = Object.keys(events).length ? { [headers.event]: JSON.stringify(events) } : {}
  res.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    ...eventHeader,
  })
  res.end(JSON.stringify(envelope))
  makeRoom(res, reader)
}

/** Answers that are still on their way, and to whom. */
const underWay = new Map<ServerResponse, string | number>()

/** Whoever asks and never reads would fill the memory. */
function makeRoom(res: ServerResponse, reader: string | number) {
  underWay.set(res, reader)
  res.on('close', () => underWay.delete(res))
  let unread = 0
  for (const [answer, to] of [...underWay].reverse()) {
    if (to !== reader) continue
    unread += answer.writableLength
    if (unread > unreadAnswers) answer.destroy()
  }
}
