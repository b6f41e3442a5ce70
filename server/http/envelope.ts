import type { ServerResponse } from 'node:http'
import { headers } from '#protocol/names.ts'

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

export function send(res: ServerResponse, { status = 200, envelope, events = {} }: Answer) {
  const eventHeader = Object.keys(events).length ? { [headers.event]: JSON.stringify(events) } : {}
  res.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    ...eventHeader,
  })
  res.end(JSON.stringify(envelope))
}
