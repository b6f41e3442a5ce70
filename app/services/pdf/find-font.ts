/*
 * Finds the font a document is written in: the server's first, then the app's, each from its kept
 * file before the network. A source that can't be loaded, parsed or used for Chinese is logged and
 * passed over, and the caller gets an error only when none is left.
 */
import { md5 } from '@noble/hashes/legacy.js'
import { create, registerFormat, type Font } from 'fontkit/core'
import { TTFFont } from 'fontkit/formats/TTFFont'
import { staticFile } from '#app/base/environment.ts'
import { debugLog } from '#app/base/log.ts'
import { files } from '#app/platform/files.ts'
import { appFont, fetchFont, type FontSource } from './font-source.ts'

registerFormat(TTFFont)

/** Without a font there is no document: its words would be missing. */
export async function findFont() {
  for (const source of [serverFont(), appFont]) {
    const font = (await tryFont(() => files.read(source.path))) ?? (await tryFont(() => fetchFont(source)))
    if (font) return font
  }
  throw new Error('还没有中文字体，请连上网络后再导出')
}

function serverFont(): FontSource {
  const address = staticFile('font/JiangChengYuanTi/JiangChengYuanTi400W.ttf')
  return { address, path: `font_cache/${md5(new TextEncoder().encode(address)).toHex()}.ttf`, patience: 15_000 }
}

async function tryFont(load: () => Promise<Blob | undefined>) {
  try {
    const file = await load()
    return file && openFont(new Uint8Array(await file.arrayBuffer()))
  } catch (error) {
    debugLog('A font can not be used', { error, tag: 'pdf' })
    return undefined
  }
}

function openFont(bytes: Uint8Array) {
  const font = create(bytes) as Font
  // One common character stands for the whole script; the throw lands in tryFont, which turns it
  // into undefined so that findFont goes on.
  if (!font.hasGlyphForCodePoint('叶'.codePointAt(0)!)) throw new Error('It has no Chinese characters')
  return font
}
