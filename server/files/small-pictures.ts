import { atOnce, oneOfEach } from '../http/at-once.ts'
import { roomForTexts, shrunkPicture } from '../limits.ts'
import type { Server } from '../server.ts'
import { type FileKey, fileLength, readFile } from './file-parts.ts'
import { shrink } from './picture-helper.ts'

const [smallest, largest] = [16, 4096]

/** Few sizes, so that phones share what was made. */
const sizeFor = (wanted: number) => 2 ** Math.ceil(Math.log2(Math.min(Math.max(wanted, smallest), largest)))

/** Whoever has a thousand huge pictures holds up nobody else for longer than one of them takes. */
const inTurn = oneOfEach()
const inTurns = atOnce(1)

/** What is kept of a picture that is best sent as it is. */
const asItIs = new Uint8Array()

/** The picture in a square of so many pixels or a little more; nothing when it is best sent as it is. */
export async function smallPicture(server: Server, key: FileKey, wanted: number) {
  const size = sizeFor(wanted)
  const find = () => findMade(server, key, size)
  const bytes = find() ?? (await inTurn(key.userId, () => inTurns(async () => find() ?? make(server, key, size))))
  return bytes.length ? bytes : undefined
}

function findMade({ database: { sql } }: Server, { userId, number }: FileKey, size: number) {
  const made = sql.get`SELECT bytes FROM small_pictures
    WHERE user_id = ${userId} AND number = ${number} AND size = ${size}`
  return made?.bytes as Uint8Array | undefined
}

async function make(server: Server, key: FileKey, size: number) {
  const length = fileLength(server, key) ?? 0
  if (!length || length > shrunkPicture.bytes) return asItIs
  const bytes = Buffer.concat([...readFile(server, key, 0, length)])
  const made = (await shrink({ bytes, size })) ?? asItIs
  // It may have been edited or deleted meanwhile.
  if (fileLength(server, key) === length) keep(server, key, size, made)
  return made
}

function keep({ database }: Server, { userId, number }: FileKey, size: number, bytes: Uint8Array) {
  if (database.room < roomForTexts) return
  database.lightly(() => database.sql.run`INSERT OR REPLACE INTO small_pictures (user_id, number, size, bytes)
    VALUES (${userId}, ${number}, ${size}, ${bytes})`)
}
