/*
 * Leads each request to what answers it: web pages, downloads, the app package, static files and
 * pictures, or the calls of the API. Downloads and calls run on after handle has returned, so they
 * catch their own errors and close the connection themselves. A call goes through a Visit, which
 * lasts until its reply is handed over or has failed. Errors met while making a reply become an
 * envelope that the phone can read; those of a broken visit, or of sending, end in a closed
 * connection.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { CipherError } from '#protocol/cipher.ts'
import { TooLarge } from '#protocol/gzip.ts'
import { bases, headers, paths } from '#protocol/names.ts'
import { agreement } from '../catalogue/agreement.ts'
import { appCodeAt } from '../catalogue/app-code.ts'
import { fontFileAt } from '../catalogue/fonts.ts'
import { musicAt } from '../catalogue/music.ts'
import { avatarAddresses, pictureAt } from '../catalogue/pictures.ts'
import { decorationAt } from '../community/growth/decorations.ts'
import { explain, traceOf } from '../refusal.ts'
import type { Site } from '../site.ts'
import { answerBootstrap } from './bootstrap.ts'
import { sendFile } from './downloads.ts'
import { type Answer, failure, send, success } from './envelope.ts'
import { answerSignedCall } from './signed-call.ts'
import { packagePath, sendPackage } from './update.ts'
import { addressOf, originOf, Visit } from './visit.ts'
import { sendWebPage } from './web-pages.ts'

/** Answers what belongs to the server; false leaves a request to the app's files. */
export async function handle(site: Site, req: IncomingMessage, res: ServerResponse) {
  const [path = '', query] = (req.url ?? '').split('?')
  const isCall = path.startsWith(`${bases.api}/`)
  // What is called waits when it is known who calls: others in his house may fetch a hundred photos.
  if (!isCall) await site.core.server.turns.take(`files to ${addressOf(req)}`)
  if (sendWebPage(path, query, req, res)) return true
  // Set before the path is looked at, so it also stays on the response when false hands the
  // request on.
  res.setHeader('Content-Security-Policy', "frame-ancestors 'none'")
  // Not awaited: true only says that the request is taken, not that the file has been sent.
  if (path.startsWith(`${bases.download}/`)) void sendDownload(site, path, query, req, res)
  else if (path === packagePath) sendPackage(res)
  else if (path.startsWith('/mstatic/')) return sendStatic(path, req, res) || sendPicture(path, res)
  else if (!isCall) return false
  else void answerApi(site, path.slice(bases.api.length), query, req, res)
  return true
}

async function sendDownload({ core }: Site, path: string, query = '', req: IncomingMessage, res: ServerResponse) {
  try {
    await sendFile(core, path, query, req, res)
  } catch (error) {
    core.server.world.log(`a download failed: ${traceOf(error)}`)
    // The headers may be out already, so an error status could come too late; closing the line
    // still shows the phone that the file isn't complete.
    res.destroy()
  }
}

function sendStatic(path: string, req: IncomingMessage, res: ServerResponse) {
  // The first that knows the path wins. The origin goes only to the app's code.
  const file = fontFileAt(path) ?? musicAt(path) ?? appCodeAt(path, originOf(req))
  if (!file) return false
  // The headers wait for the bytes, so a file that can't be read still gets a clean 404.
  file.read().then(
    (bytes) =>
      res
        .writeHead(200, { 'Content-Type': file.type, 'Content-Length': bytes.length, 'Cache-Control': 'public, max-age=86400' })
        .end(bytes),
    () => res.writeHead(404).end(),
  )
  return true
}

function sendPicture(path: string, res: ServerResponse) {
  const picture = pictureAt(path) ?? decorationAt(path)
  if (picture)
    res
      .writeHead(200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'public, max-age=86400' })
      .end(picture)
  return !!picture
}

async function answerApi(site: Site, path: string, query = '', req: IncomingMessage, res: ServerResponse) {
  const visit = new Visit(req, site.core.server.turns)
  try {
    const reply = await makeReply(site, path, query, visit)
    // A string goes out as it is, for slices; all else is sent as an envelope, counted against the
    // sender's unread answers.
    const sendReply = () => void (typeof reply === 'string' ? res.end(reply) : send(res, visit.sender, reply))
    // With controls, they get both ways to end the call: sending the reply or cutting the line.
    if (site.controls) await site.controls.carry(path, sendReply, () => res.destroy())
    else sendReply()
  } catch (error) {
    // A broken visit isn't worth a line in the log.
    if (!visit.isBroken) site.core.server.world.log(`${path} failed: ${traceOf(error)}`)
    res.destroy()
  } finally {
    visit.end()
  }
}

async function makeReply(site: Site, path: string, query: string, visit: Visit): Promise<Answer | string> {
  try {
    // Only the beginning is compared, as the name of the upload follows it in the path.
    return path.startsWith(paths.uploadChunk)
      ? await takeSlice(site, path, query, visit)
      : await answer(site, path, visit)
  } catch (error) {
    // Nobody is left to read an envelope, so answerApi gets the error and closes the connection.
    if (visit.isBroken) throw error
    // What can't be opened or unpacks to too much gets one fixed text; explain finds the words for
    // other errors.
    const isForeign = error instanceof CipherError || error instanceof TooLarge
    return { envelope: failure(isForeign ? '无法识别的请求' : explain(error, path, site.core.server.world)) }
  }
}

async function answer(site: Site, path: string, visit: Visit): Promise<Answer> {
  // These two need neither a form nor a session, so they are answered before the body is read.
  if (path === paths.headFace) return { envelope: success({ data: avatarAddresses(visit.origin) }) }
  if (path === paths.userAgreement) return { envelope: success({ agreement }) }
  if (path === paths.boostrap) return answerBootstrap(site, visit)
  return answerSignedCall(site, path, visit)
}

/** Slices aren't sealed: the session stands in the address. */
async function takeSlice({ core }: Site, path: string, query: string, visit: Visit) {
  const name = path.slice(paths.uploadChunk.length)
  const session = new URLSearchParams(query).get('session') ?? ''
  // The owner is looked up by the upload's name and the session together, through the function
  // given to readBody.
  const bytes = await visit.readBody(() => core.ownerOf(name, session))
  core.addSlice(name, session, Number(visit.req.headers[headers.uploadPosition]), bytes)
  return 'ok'
}
