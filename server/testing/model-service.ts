/*
 * Runs an HTTP server that answers chat and transcription requests with whatever text the test's
 * callback returns. The callback gets the fields of the request, plus the authorization header as
 * `key`. Marks within its text then decide how the reply ends: properly, cut short, in silence or
 * not at all. The caller gets the base URL and a `close` that cuts replies still open.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'

/** Where an answer breaks off. */
export const broken = '✂'
/** Where it falls silent, and nothing ends. */
export const silent = '⏸'
/** Thinks for ever, as fast as the line takes it. */
export const endless = '∞'

/** Speaks the usual interface for models, and answers what a test wants. */
export async function runModelService(answer: (asked: any) => string | Promise<string>) {
  const server = createServer(async (req, res) => {
    const body = await buffer(req)
    const isSpeech = req.url === '/v1/audio/transcriptions'
    const form = () => new Response(body, { headers: { 'Content-Type': req.headers['content-type']! } }).formData()
    const asked = isSpeech ? Object.fromEntries(await form()) : JSON.parse(String(body))
    const text = await answer({ ...asked, key: req.headers.authorization })
    // Only what stands before the first mark is sent: 'ab✂cd' gives whole 'ab' and isBroken true.
    const [whole = '', isBroken] = [text.split(/[✂⏸]/)[0], text.includes(broken)]
    res.setHeader('Content-Type', asked.stream ? 'text/event-stream' : 'application/json')
    if (text === endless) return void Readable.from(thoughts()).pipe(res)
    if (asked.stream) for (const content of whole.match(/[^]{1,3}/g) ?? []) res.write(event({ delta: { content } }))
    // Without streaming not even the headers have gone out by now.
    if (text.includes(silent)) return
    // Once a piece is written the status can't change, so the stream just stops without a
    // finish_reason. A lone '✂' writes no piece and gets the 400 below.
    if (isBroken && res.headersSent) return res.end()
    if (isBroken) return res.writeHead(400).end(JSON.stringify({ error: { message: asked.key, code: JSON.stringify(asked) } }))
    if (asked.stream) res.end(event({ delta: {}, finish_reason: 'stop' }) + 'data: [DONE]\n\n')
    else res.end(JSON.stringify(isSpeech ? { text } : { choices: [{ message: { content: text }, finish_reason: 'stop' }] }))
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return {
    /** Doesn't look like this machine's. */
    url: `http://0.0.0.0:${(server.address() as AddressInfo).port}/v1`,
    close() {
      server.closeAllConnections()
      server.close()
    },
  }
}

function* thoughts() {
  yield event({ delta: { content: '<think>' } })
  for (;;) yield event({ delta: { content: '嗯' } }).repeat(1000)
}

const event = (choice: object) => `data: ${JSON.stringify({ choices: [choice] })}\n\n`
