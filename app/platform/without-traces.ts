import { images } from './images.ts'
import { textAt, type Bytes } from './traces/bytes.ts'
import { cleanFilm } from './traces/film.ts'
import { cleanJpeg } from './traces/jpeg.ts'
import { cleanPng, cleanWebp } from './traces/chunks.ts'

type Clean = (file: File) => Promise<Blob>

/** By the file's first letters. */
const formats: [RegExp, Clean][] = [
  [/^\xff\xd8\xff/, rewrite(cleanJpeg)],
  [/^\x89PNG/, rewrite(cleanPng)],
  [/^RIFF.{4}WEBP/s, rewrite(cleanWebp)],
  [/^.{4}ftyp(hei|hev|mif1|msf1|avi[fs])/s, encodeAnew],
  [/^.{4}(ftyp|moov|mdat|wide|free)/s, cleanFilm],
]

/** For strangers: the same photo or film, without what the phone wrote into it about place, time, device and person. */
export async function withoutTraces(file: File): Promise<File> {
  const start = textAt(new Uint8Array(await file.slice(0, 12).arrayBuffer()), 0, 12)
  const clean = formats.find(([beginning]) => beginning.test(start))?.[1]
  if (!clean) return file
  const content = await clean(file)
  const type = content.type || file.type
  const name = type === file.type ? file.name : file.name.replace(/\.\w+$/, '') + '.jpg'
  return new File([content], name, { type, lastModified: file.lastModified })
}

function rewrite(clean: (bytes: Bytes) => Iterable<Bytes>): Clean {
  return async (file) => new Blob([...clean(new Uint8Array(await file.arrayBuffer()))])
}

/** Many phones couldn't show it as it is. */
async function encodeAnew(file: File) {
  try {
    return await images.fit(file, { width: Infinity, height: Infinity, quality: 0.95 })
  } catch (cause) {
    throw new Error('照片无法读取，没有添加', { cause })
  }
}
