import type { ServerResponse } from 'node:http'
import { headers } from '#protocol/names.ts'

export interface Envelope {
  code: 0 | -1
  message: string
  data: Record<string, unknown>
}

export interface Answer {
  envelope: Envelope
  events?: Record<string, unknown>
}

export const success = (data: Envelope['data']): Envelope => ({ code: 0, message: '', data })

/** Phones show the text. */
export const failure = (message: string): Envelope => ({ code: -1, message, data: {} })

/** Phones take any status but 200 for a broken line. */
export function send(res: ServerResponse, { envelope, events = {} }: Answer) {
  const eventHeader = Object.keys(events).length ? { [headers.event]: JSON.stringify(events) } : {}
  res.writeHead(200, {
    'Content-Type': 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    ...eventHeader,
  })
  res.end(JSON.stringify(envelope))
}
