/*
 * Runs an HTTP server on a Unix socket, or on a named pipe under Windows, that turns a JSON order
 * into one `core.push`. `openConsole` reads the body and hands it to `obey`, which finds the user
 * by phone number; a failure on the way becomes the text of the answer.
 */
import { rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { join, resolve } from 'node:path'
import { text } from 'node:stream/consumers'
import { phoneAccount } from './accounts/sms-codes.ts'
import { userIdOf } from './accounts/users.ts'
import type { Core } from './core.ts'
import { examples } from './messages/examples.ts'
import { explain, reading, refuseUnless, traceOf } from './refusal.ts'

/** What the server is to send of its own accord. */
export interface Order {
  phone: string
  message: string
  /** JSON. */
  content?: string
}

const isWindows = process.platform === 'win32'

/** Only who may read the data folder finds it. */
export const consoleOf = (dataDir: string) =>
  isWindows ? join('\\\\?\\pipe', resolve(dataDir), 'console') : join(dataDir, 'console')

/** Takes the orders of `npm run push`, and answers in words. */
export function openConsole(core: Core, dataDir: string) {
  const { world } = core.server
  const path = consoleOf(dataDir)
  // A socket file left by an earlier run would make `listen` fail with EADDRINUSE; `force` keeps
  // quiet when there is none.
  if (!isWindows) rmSync(path, { force: true })
  const server = createServer(async (req, res) => {
    try {
      res.end(obey(core, JSON.parse(await text(req)) as Order))
    } catch (error) {
      res.end(explain(error, 'an order', world))
    }
  })
  server.on('error', (error) => world.log(`No orders can be given: ${traceOf(error)}`))
  server.listen(path)
  return () => void server.close()
}

function obey(core: Core, { phone, message, content }: Order) {
  const userId = userIdOf(core.server, phoneAccount(phone))
  refuseUnless(userId, `Nobody has logged in with ${phone}.`)
  // Missing or empty content gives way to the example of that name, or to `{}`.
  const data = content ? reading(() => JSON.parse(content)) : (examples[message] ?? {})
  return `Sent to ${core.push(userId, message, data)} open app(s).`
}
