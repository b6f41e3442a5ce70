/*
 * Hands an order for one phone to the server that runs on the same data folder, through its local
 * socket, and prints the reply.
 */
import { once } from 'node:events'
import { request, type IncomingMessage } from 'node:http'
import { text } from 'node:stream/consumers'
import { consoleOf, type Order } from '#server/console.ts'

const [phone, message, content] = process.argv.slice(2)
if (!phone || !message) stop('Say to whom, and what: npm run push -- 13800138001 PhoneCallRequest')

const call = request({ socketPath: consoleOf(process.env.DATA_DIR ?? '.data'), method: 'POST' })
call.end(JSON.stringify({ phone, message, content } satisfies Order))
try {
  // `once` rejects when the request fails, so a missing socket ends in the catch.
  const [reply] = (await once(call, 'response')) as [IncomingMessage]
  console.log(await text(reply))
} catch {
  stop('No server works with this data folder: run "npm start" first.')
}

function stop(reason: string): never {
  console.error(reason)
  process.exit(1)
}
