import type { IncomingMessage, ServerResponse } from 'node:http'
import { marked } from 'marked'
import { privacy, terms } from '../catalogue/agreement.ts'
import { help } from '../catalogue/help.ts'

const folder = '/zh/duskleaf/'

const pages: Record<string, [title: string, text: string]> = {
  agreement: ['用户协议', terms],
  'privacy-policy': ['隐私政策', privacy],
  help: ['帮助', help],
}

/** The app alone shows them inside itself. Their address may hold a session, which goes nowhere from here. */
const headers = {
  'Content-Type': 'text/html; charset=utf-8',
  'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'self'",
  'Cache-Control': 'no-store',
  'Referrer-Policy': 'no-referrer',
  'X-Content-Type-Options': 'nosniff',
}

/** Small pages for people; false when there is none at this address. One text answers every question for help. */
export function sendWebPage(path: string, query: string | undefined, req: IncomingMessage, res: ServerResponse) {
  const name = path.startsWith(folder) ? path.slice(folder.length).replace(/^help\/[^/]+$/, 'help') : ''
  const page = Object.hasOwn(pages, name) && pages[name]
  const isInApp = new URLSearchParams(query).get('native') === 'true' || req.headers['sec-fetch-dest'] === 'iframe'
  if (page) res.writeHead(200, headers).end(draw(page, isInApp))
  return Boolean(page)
}

/** The app writes the title above the page itself. */
const draw = ([title, text]: [string, string], isInApp: boolean) => `<!doctype html>
<html lang="zh">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
:root { color-scheme: light dark; font: 14px/1.8 'PingFang SC', 'Noto Sans SC', 'Noto Sans CJK SC', system-ui, sans-serif }
body { max-width: 640px; margin: 0 auto; padding: 8px 16px 32px }
h1 { font-size: 20px }
h2 { margin: 24px 0 8px; font-size: 16px }
ul { padding-left: 20px }
</style>
${isInApp ? '' : `<h1>${title}</h1>`}
${marked.parse(text, { async: false })}
</html>
`
