import type { IncomingMessage, ServerResponse } from 'node:http'
import { CipherError } from '#protocol/cipher.ts'
import { bases, headers, paths } from '#protocol/names.ts'
import { agreement } from '../catalogue/agreement.ts'
import { avatarAddresses, pictureAt } from '../catalogue/pictures.ts'
import { partLength } from '../files/file-parts.ts'
import { explain } from '../refusal.ts'
import type { Site } from '../site.ts'
import { originOf, readBody } from './body.ts'
import { answerBootstrap } from './bootstrap.ts'
import { sendFile } from './downloads.ts'
import type { Answer } from './envelope.ts'
import { failure, send, success } from './envelope.ts'
import { answerSignedCall } from './signed-call.ts'

/** Answers what belongs to the server; false leaves a request to the app's files. */
export function handle(site: Site, req: IncomingMessage, res: ServerResponse) {
  const { pathname } = new URL(req.url ?? '/', 'http://server')
  if (pathname.startsWith(`${bases.download}/`)) sendFile(site.core, pathname, req, res)
  else if (pathname.startsWith('/mstatic/')) return sendPicture(pathname, res)
  else if (!pathname.startsWith(`${bases.api}/`)) return false
  else void answerApi(site, pathname.slice(bases.api.length), req, res)
  return true
}

function sendPicture(path: string, res: ServerResponse) {
  const picture = pictureAt(path)
  if (picture)
    res
      .writeHead(200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'public, max-age=86400' })
      .end(picture)
  return !!picture
}

async function answerApi(site: Site, path: string, req: IncomingMessage, res: ServerResponse) {
  const reply = await makeReply(site, path, req)
  const sendReply = () => void (typeof reply === 'string' ? res.end(reply) : send(res, reply))
  if (site.controls) await site.controls.carry(path, sendReply, () => res.destroy())
  else sendReply()
}

async function makeReply(site: Site, path: string, req: IncomingMessage): Promise<Answer | string> {
  try {
    return path.startsWith(paths.uploadChunk)
      ? await takeSlice(site, path, req)
      : await answer(site, path, req)
  } catch (error) {
    const isForeign = error instanceof CipherError
    return { envelope: failure(isForeign ? '无法识别的请求' : explain(error, path, site.core.server.world)) }
  }
}

async function answer(site: Site, path: string, req: IncomingMessage): Promise<Answer> {
  if (path === paths.headFace) return { envelope: success({ data: avatarAddresses(originOf(req)) }) }
  if (path === paths.userAgreement) return { envelope: success({ agreement }) }
  if (path === paths.boostrap) return answerBootstrap(site, req)
  return answerSignedCall(site, path, req)
}

/** Slices aren't sealed: the session stands in the address. */
async function takeSlice({ core }: Site, path: string, req: IncomingMessage) {
  const session = new URL(req.url!, 'http://server').searchParams.get('session') ?? ''
  const start = Number(req.headers[headers.uploadPosition])
  core.addSlice(path.slice(paths.uploadChunk.length), session, start, await readBody(req, partLength))
  return 'ok'
}
