import { setPriority } from 'node:os'
import decodeHeic from 'heic-decode'
import sharp, { type Sharp } from 'sharp'
import { shrunkPicture } from '../limits.ts'

/** A picture, and the longer side that it should have. */
export interface Task {
  bytes: Uint8Array
  size: number
}

// A process of its own: a picture that breaks it, or fills its memory, costs the server nothing.
setPriority(10)
sharp.cache(false)
// What else the library reads, such as drawings, may lead to other files.
sharp.block({ operation: ['VipsForeignLoad'] })
sharp.unblock({ operation: ['Jpeg', 'Png', 'Webp', 'Nsgif', 'Heif'].map((kind) => `VipsForeignLoad${kind}`) })

process.on('message', async (task: Task) => {
  process.send!(await shrink(task).catch(() => null))
})

async function shrink({ bytes, size }: Task) {
  if (isHeic(bytes)) return shrinkHeic(bytes, size)
  const picture = sharp(bytes, { animated: true, limitInputPixels: shrunkPicture.pixels })
  const { width, height: ofAllFrames, pageHeight: height = ofAllFrames, pages = 1, isProgressive } = await picture.metadata()
  if (Math.max(width, height) <= size) return null
  if ((isProgressive || pages > 1) && width * height * pages > shrunkPicture.pixelsAtOnce) return null
  const small = await fit(picture.autoOrient(), size).webp({ quality: 80 }).toBuffer()
  return small.length < bytes.length ? small : null
}

const fit = (picture: Sharp, size: number) =>
  picture.resize({ width: size, height: size, fit: 'inside', withoutEnlargement: true })

const isHeic = (bytes: Uint8Array) => /^ftyp(hei|hev|mif1|msf1)/.test(textAt(bytes, 4, 8))

const textAt = (bytes: Uint8Array, start: number, length: number) =>
  Buffer.from(bytes.subarray(start, start + length)).toString('latin1')

type HeicPicture = Awaited<ReturnType<typeof decodeHeic.all>>[number] & { width: number; height: number }

/** Comes out of the decoder as it was seen, but in the camera's own colours. */
async function shrinkHeic(bytes: Uint8Array, size: number) {
  const [picture] = (await decodeHeic.all({ buffer: bytes })) as HeicPicture[]
  const { width, height } = picture!
  if (width * height > shrunkPicture.pixelsAtOnce) return null
  const { data } = await picture!.decode()
  const pixels = sharp(new Uint8Array(data.buffer), { raw: { width, height, channels: 4 } })
  return withProfile(await fit(pixels, size).jpeg().toBuffer(), profileOf(Buffer.from(bytes)))
}

/** The description of the camera's colours. */
function profileOf(heic: Buffer) {
  const start = heic.indexOf('colrprof')
  return start < 0 ? undefined : heic.subarray(start + 8, start - 4 + heic.readUInt32BE(start - 4))
}

const longestProfile = 65_000

function withProfile(jpeg: Buffer, profile?: Buffer) {
  if (!profile || profile.length > longestProfile) return jpeg
  const head = Buffer.from('\xff\xe2  ICC_PROFILE\0\x01\x01', 'latin1')
  head.writeUInt16BE(head.length - 2 + profile.length, 2)
  return Buffer.concat([jpeg.subarray(0, 2), head, profile, jpeg.subarray(2)])
}
