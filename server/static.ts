import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import sirv from 'sirv'

type Handle = (req: IncomingMessage, res: ServerResponse) => void

const contentPolicy = (inlineScript = '') => [
  "default-src 'self'",
  `script-src 'self' 'wasm-unsafe-eval' ${inlineScript}`,
  "worker-src 'self' blob:",
  // Rich notes carry colours and sizes as inline styles.
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' blob: data:",
  "media-src 'self' blob: data:",
  "font-src 'self' data:",
  // A page that is shared as a picture reads the photos on it.
  "connect-src 'self' blob:",
  // The web view shows pages of others, too.
  "frame-src 'self' https: http:",
  "object-src 'none'",
  // The addresses in the styles of such a page are resolved by a `<base>`.
  "base-uri 'self'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ')

/** Serves a built app; what carries a hash in its name never changes. */
export function serveFolder(folder: string): Handle {
  const files = sirv(folder, {
    etag: true,
    gzip: true,
    brotli: true,
    setHeaders: (res, path) => res.setHeader('Cache-Control', cachingOf(path)),
  })
  const policy = contentPolicy(hashOfMap(folder))
  return (req, res) => {
    res.setHeader('Content-Security-Policy', policy)
    // The build may have been deleted meanwhile.
    res.on('pipe', (file) => file.on('error', () => res.destroy()))
    files(req, res, () => void res.writeHead(404).end())
  }
}

/** The page carries the map itself: its scripts would else wait for one more file. */
const hashOfMap = (folder: string) =>
  `'sha256-${createHash('sha256').update(readFileSync(join(folder, 'importmap.json'))).digest('base64')}'`

const cachingOf = (path: string) => (path.startsWith('/code/') ? 'public, max-age=31536000, immutable' : 'no-cache')

export function guard(res: ServerResponse) {
  res.setHeader('Content-Security-Policy', contentPolicy())
  res.setHeader('X-Content-Type-Options', 'nosniff')
  res.setHeader('Referrer-Policy', 'no-referrer')
}
