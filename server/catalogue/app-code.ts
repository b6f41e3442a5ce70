import { renderSVG } from 'uqr'

/** Leads to the app on this server; nothing for any other path. Friends get it through other apps, so it is a photo. */
export function appCodeAt(path: string, origin: string) {
  if (path !== '/mstatic/duskleaf/yeye_qr.png') return undefined
  return { type: 'image/png', read: () => draw(origin) }
}

async function draw(address: string) {
  const { default: sharp } = await import('sharp')
  return sharp(Buffer.from(renderSVG(address, { ecc: 'M', border: 4, pixelSize: 16 }))).png().toBuffer()
}
