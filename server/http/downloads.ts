/*
 * Sends stored files: whole, as a byte range, or as a smaller picture when the query names a size.
 * A request first passes the count of misses for its address, then the lookup, then the attempt at
 * a small picture, with the file itself as the fallback. Running downloads are kept by address,
 * and a new one can push out the oldest. The parts of a whole file take turns with other work.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline, Readable } from 'node:stream'
import type { Core } from '../core.ts'
import { downloadsAtOnce, missingFilesADay } from '../limits.ts'
import { traceOf } from '../refusal.ts'
import { addressOf } from './visit.ts'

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
  weba: 'audio/webm',
  aac: 'audio/aac',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  pdf: 'application/pdf',
}

const forever = 'private, max-age=31536000, immutable'

/** Waits for a turn. */
type Begin = () => Promise<void>

type FoundFile = NonNullable<ReturnType<Core['findFile']>>

interface Address {
  name: string
  ending: string
  /** Pixels that the longer side needs at most. */
  size: number
}

/** Only the last part of the path counts: "<user id>-<number>.<ending>", and "size=300x300". */
function readAddress(path: string, query: string): Address {
  // "/a/12-3.JPG" gives the name "12-3" and the ending "jpg"; what follows a second dot is
  // dropped.
  const [name = '', ending = ''] = path.slice(path.lastIndexOf('/') + 1).split('.')
  // "300x200" gives 300. Without a match both are undefined and the size becomes 0, which asks for
  // the file as it is.
  const [, width, height] = /^(\d{1,5})x(\d{1,5})$/.exec(new URLSearchParams(query).get('size') ?? '') ?? []
  return { name, ending: ending.toLowerCase(), size: Math.max(Number(width ?? 0), Number(height ?? 0)) }
}

export async function sendFile(core: Core, path: string, query: string, req: IncomingMessage, res: ServerResponse) {
  const { tries } = core.server
  const from = addressOf(req)
  const begin = () => core.server.turns.take(`files to ${from}`)
  const missed = `missing files from ${from}`
  // Asked before the lookup: past the limit, even a file that exists gets 429.
  if (tries.timesOf(missed) >= missingFilesADay) return void res.writeHead(429).end()
  const address = readAddress(path, query)
  const file = core.findFile(address.name)
  if (!file) {
    tries.add(missed, 1)
    return void res.writeHead(404).end()
  }
  const small = await findSmall(core, address)
  // The phone may have hung up while the picture was made. Its "close" may then be over, and an
  // entry made by makeRoom would stay for good.
  if (res.destroyed) return
  makeRoom(from, res)
  if (small) sendSmall(small, res)
  else sendWhole(file, address.ending, req, res, begin)
}

const underWay = new Map<string, Set<ServerResponse>>()

function makeRoom(from: string, res: ServerResponse) {
  const others = underWay.getOrInsertComputed(from, () => new Set())
  // A Set keeps the order in which its entries came, so the first is the oldest. It leaves the set
  // at its own "close", not here.
  const [oldest] = others
  if (others.size >= downloadsAtOnce) oldest!.destroy()
  others.add(res)
  res.on('close', () => {
    others.delete(res)
    if (!others.size) underWay.delete(from)
  })
}

async function findSmall(core: Core, { name, ending, size }: Address) {
  if (!size || !types[ending]?.startsWith('image/')) return undefined
  try {
    return await core.findSmallPicture(name, size)
  } catch (error) {
    // A failure here costs only the smaller size: the caller goes on with the whole file.
    core.server.world.log(`a small picture failed: ${traceOf(error)}`)
    return undefined
  }
}

function sendSmall(picture: Uint8Array, res: ServerResponse) {
  // The bytes decide, not the ending in the address: JPEG data begins with 0xff.
  const isJpeg = picture[0] === 0xff
  res.writeHead(200, {
    ...typeHeaders(isJpeg ? 'jpg' : 'webp'),
    'Cache-Control': forever,
    'Content-Length': picture.length,
  })
  res.end(picture)
}

function sendWhole(file: FoundFile, ending: string, req: IncomingMessage, res: ServerResponse, begin: Begin) {
  const range = readRange(req.headers.range, file.length)
  if (!range) return void res.writeHead(416, { 'Content-Range': `bytes */${file.length}` }).end()
  const [start, end] = range
  // "bytes=0-" covers everything and so gets a plain 200.
  const isPart = end - start < file.length
  res.writeHead(isPart ? 206 : 200, {
    ...typeHeaders(ending),
    'Accept-Ranges': 'bytes',
    'Cache-Control': forever,
    'Content-Length': end - start,
    ...(isPart && { 'Content-Range': `bytes ${start}-${end - 1}/${file.length}` }),
  })
  if (req.method === 'HEAD') return void res.end()
  // When the phone hangs up, pipeline also ends the generator, so no more parts are read. The
  // headers are out by then, so the callback has nothing left to answer.
  pipeline(Readable.from(inTurns(file.read(start, end), begin)), res, () => {})
}

/** Whoever fetches a hundred films at once doesn't hold up the others. */
async function* inTurns(parts: Iterable<Uint8Array>, begin: Begin) {
  for (const part of parts) {
    yield part
    // The first part goes out at once; each later one waits for a turn.
    await begin()
  }
}

const typeHeaders = (ending: string) => ({
  'Content-Type': types[ending] ?? 'application/octet-stream',
  'X-Content-Type-Options': 'nosniff',
  ...(!types[ending] && { 'Content-Disposition': 'attachment' }),
})

/** From the first byte up to but without the last; nothing when the file is shorter. */
function readRange(header: string | undefined, length: number): [number, number] | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  // Also the way out for an empty file without a range: the comparison at the end would refuse it.
  if (!from && !to) return [0, length]
  // Of 2000 bytes, "bytes=-500" gives [1500, 2000] and "bytes=0-499" gives [0, 500], as the header
  // counts its last byte in.
  const start = from ? Number(from) : Math.max(length - Number(to), 0)
  const end = from && to ? Math.min(Number(to) + 1, length) : length
  return start < end ? [start, end] : undefined
}
