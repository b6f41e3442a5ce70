import { readFileSync } from 'node:fs'

/** By their codes, which records keep. */
const names = {
  'noto-serif-sc': '思源宋体',
  'zcool-kuaile': '站酷快乐体',
  'zhi-mang-xing': '志莽行书',
}

const folder = '/mstatic/fonts/'
const types = { woff2: 'font/woff2', png: 'image/png' }
const isOffered = new RegExp(`^(${Object.keys(names).join('|')})(\\.woff2|-(dark|light)\\.png)$`)

/** What users may write with, with a picture of each font for either theme. */
export function offeredFonts(origin: string) {
  const fonts = Object.entries(names).map(([code, fontName]) => {
    const address = `${origin}${folder}${code}`
    const pictures = { darkPng: `${address}-dark.png`, lightPng: `${address}-light.png` }
    return [code, { code, fontName, url: `${address}.woff2`, ...pictures, isDownload: false }]
  })
  return { fonts: Object.fromEntries(fonts) }
}

const documentFont = '/mstatic/font/JiangChengYuanTi/JiangChengYuanTi400W.ttf'
/** The app has it, too, for when this server can't be reached. */
const documentFontFile = new URL('../../public/assets/fonts/NotoSansSC-Regular.ttf', import.meta.url)

const kept = new Map<string, Buffer>()

/** Once for all: whoever asks a thousand times and never takes it would fill the memory. */
const readOnce = async (file: URL) => kept.getOrInsertComputed(file.href, () => readFileSync(file))

/** A font or its picture; nothing for any other path. */
export function fontFileAt(path: string) {
  if (path === documentFont) return { type: 'font/ttf', read: () => readOnce(documentFontFile) }
  const name = path.startsWith(folder) ? path.slice(folder.length) : ''
  if (!isOffered.test(name)) return undefined
  const type = types[name.split('.')[1] as keyof typeof types]
  return { type, read: () => readOnce(new URL(`fonts/${name}`, import.meta.url)) }
}
