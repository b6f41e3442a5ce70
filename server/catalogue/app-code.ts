import { renderSVG } from 'uqr'
import { atOnce } from '../http/at-once.ts'

/** It is drawn by the threads that open what users send: a thousand at once would hold up all of them. */
const inTurns = atOnce(1)

/** Leads to the app on this server; nothing for any other path. Friends get it through other apps, so it is a photo. */
export function appCodeAt(path: string, origin: string) {
  if (path !== '/mstatic/duskleaf/yeye_qr.png') return undefined
  return { type: 'image/png', read: () => inTurns(() => draw(origin)) }
}

async function draw(address: string) {
  const { default: sharp } = await import('sharp')
  return sharp(Buffer.from(renderSVG(address, { ecc: 'M', border: 4, pixelSize: 16 }))).png().toBuffer()
}
