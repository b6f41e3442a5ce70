import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline, Readable } from 'node:stream'
import type { Core } from '../core.ts'

/** Anything else is only saved, never shown: a page from here could act as the app. */
const types: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  heic: 'image/heic',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  pdf: 'application/pdf',
}

const forever = 'private, max-age=31536000, immutable'

/** Only the last part of the address counts: "<user id>-<number>.<ending>". */
export function sendFile(core: Core, path: string, req: IncomingMessage, res: ServerResponse) {
  const [name, ending = ''] = path.slice(path.lastIndexOf('/') + 1).split('.')
  const file = core.findFile(name!)
  if (!file) return void res.writeHead(404).end()
  const range = readRange(req.headers.range, file.length)
  if (!range) return void res.writeHead(416, { 'Content-Range': `bytes */${file.length}` }).end()
  const [start, end] = range
  const isPart = end - start < file.length
  res.writeHead(isPart ? 206 : 200, {
    ...typeHeaders(ending.toLowerCase()),
    'Accept-Ranges': 'bytes',
    'Cache-Control': forever,
    'Content-Length': end - start,
    ...(isPart && { 'Content-Range': `bytes ${start}-${end - 1}/${file.length}` }),
  })
  if (req.method === 'HEAD') return void res.end()
  pipeline(Readable.from(file.read(start, end)), res, () => {})
}

const typeHeaders = (ending: string) => ({
  'Content-Type': types[ending] ?? 'application/octet-stream',
  'X-Content-Type-Options': 'nosniff',
  ...(!types[ending] && { 'Content-Disposition': 'attachment' }),
})

/** From the first byte up to but without the last; nothing when the file is shorter. */
function readRange(header: string | undefined, length: number): [number, number] | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (!from && !to) return [0, length]
  const start = from ? Number(from) : Math.max(length - Number(to), 0)
  const end = from && to ? Math.min(Number(to) + 1, length) : length
  return start < end ? [start, end] : undefined
}
