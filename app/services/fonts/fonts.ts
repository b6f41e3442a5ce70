import { debugLog } from '#app/base/log.ts'
import { fontFamilyOf } from '#app/data/menstruation/voice-context-attribute.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { download } from '#app/platform/download.ts'
import { files } from '#app/platform/files.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { observe } from '#app/store/row.ts'
import { FontsItems, FontsRequest, FontsResponse } from './messages.ts'

/** The way of a font to this phone. */
interface Arrival {
  /** 0 to 1, while it is being downloaded. */
  progress?: number
}

const arrivals = new Map<string, Arrival>()
/** The fonts that this page has or is getting. Nobody follows it: a font that can't be had would be fetched without end. */
const loading = new Map<string, Promise<void>>()
/** Records may name fonts that nobody offers: the server isn't asked for them again and again. */
const lookedFor = new Set<string>()

const socket = () => WebSocketController.businessInstance

const lastAnswer = () => cacheNow(CacheAttribute.fonts, FontsResponse) ?? new FontsResponse()

/** Those that the server offered last. */
export const offeredFonts = () => Object.values(lastAnswer().fonts)

const fontOf = (code: string) => offeredFonts().find((font) => font.code === code)

export function arrivalOf({ code }: FontsItems): Arrival {
  const arrival = arrivals.get(code) ?? observe<Arrival>({ progress: undefined })
  arrivals.set(code, arrival)
  return arrival
}

/** Answers whether the server has said which fonts there are. */
export async function askForFonts() {
  try {
    const answer = await socket().sendAsync(new FontsRequest(), FontsResponse)
    if (answer) await keep(answer)
    return answer !== undefined
  } catch (error) {
    debugLog('The server does not say which fonts there are', { error, tag: 'fonts' })
    return false
  }
}

/** Text in this font looks as it should from now on; until then it stands in the app's own. */
export function loadFont(font: FontsItems): Promise<void> {
  const { code } = font
  const known = loading.get(code)
  if (known) return known
  const loaded = load(font).catch((error) => {
    loading.delete(code)
    throw error
  })
  loading.set(code, loaded)
  return loaded
}

/**
 * Gets what a text needs to be shown in its font. An effect that calls this runs again when there may be more to be had:
 * with a new list of fonts, and with the next link to the server.
 */
export function showFont(code: string) {
  const font = fontOf(code)
  const { isConnected } = socket()
  if (font && (font.isDownload || isConnected)) loadFont(font).catch(() => lookFor(code))
  else if (isConnected) void lookFor(code)
}

/** The list may be new, or name another address. */
async function lookFor(code: string) {
  if (lookedFor.has(code) || !socket().isConnected) return
  lookedFor.add(code)
  if (!(await askForFonts())) lookedFor.delete(code)
}

const pathOf = (family: string) => `Nimbra/Fonts/${family}`

/** For a picture of the element: rules for the fonts in which its texts are written, with all their bytes. */
export async function fontRulesOf(element: Element) {
  const written = [...element.querySelectorAll<HTMLElement>('[style*="font-family"]')]
  const families = new Set(written.map(({ style }) => style.fontFamily.split(',')[0]!))
  const here = [...families].filter((family) => files.has(pathOf(family)))
  const rules = here.map(async (family) => {
    const bytes = new Uint8Array(await (await files.read(pathOf(family)))!.arrayBuffer())
    return `@font-face { font-family: ${family}; src: url(data:font/woff2;base64,${bytes.toBase64()}) }`
  })
  return (await Promise.all(rules)).join('\n')
}

async function load(font: FontsItems) {
  const path = pathOf(fontFamilyOf(font.code))
  const kept = font.isDownload ? await files.read(path) : undefined
  try {
    const file = kept ?? (await fetchFont(font))
    const face = new FontFace(fontFamilyOf(font.code), await file.arrayBuffer())
    document.fonts.add(await face.load())
    if (kept) return
    await files.write(path, file)
    await keep(lastAnswer(), font)
  } catch (error) {
    debugLog('A font is missing', { error, tag: 'fonts' })
    if (kept) await files.remove(path)
    throw error
  }
}

async function fetchFont(font: FontsItems) {
  const arrival = arrivalOf(font)
  arrival.progress = 0
  try {
    return await download(font.url, { progress: (part) => (arrival.progress = part) })
  } finally {
    arrival.progress = undefined
  }
}

/** Only this phone knows which of them it has: those of the same code and address. */
function keep({ fonts }: FontsResponse, arrived?: FontsItems) {
  const here = [...offeredFonts().filter(({ isDownload }) => isDownload), ...(arrived ? [arrived] : [])]
  const isHere = ({ code, url }: FontsItems) => here.some((one) => one.code === code && one.url === url)
  const marked = Object.entries(fonts).map(([code, font]) => [
    code,
    Object.assign(new FontsItems(), font, { isDownload: isHere(font) }),
  ])
  return cacheSet(CacheAttribute.fonts, new FontsResponse(Object.fromEntries(marked)))
}
