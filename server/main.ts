/*
 * Starts the server process: it opens the data and the app side by side, gives the door an answer
 * that asks the API first and leaves the rest to the app, and then listens. The HTTP server is
 * created before both, because the live app hangs its websocket on it. On a signal or a failure to
 * listen, the API is closed before the process ends.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { openServer } from '#server/app.ts'
import { openDoor } from '#server/door.ts'
import { Refusal, traceOf } from '#server/refusal.ts'
import { guard, serveFolder } from '#server/static.ts'

const { PORT = '8080', LISTEN_HOST: host = 'localhost', DATA_DIR = '.data', APP_DIR } = process.env
const isLive = process.argv.includes('--dev')

const server = createServer()
const [api, app] = await Promise.all([openApi(), openApp()])

openDoor(server, {
  async answer(req, res) {
    if (await api.handle(req, res)) return
    guard(res)
    app.handle(req, res)
  },
  connect(req, socket, head) {
    // Vite's own reload socket comes in on the same server; answering true here keeps the API from
    // upgrading it, too.
    const isReload = isLive && !!req.headers['sec-websocket-protocol']?.startsWith('vite-')
    return isReload || api.upgrade(req, socket, head)
  },
  log: console.log,
})
server.on('error', (error) => stop(`Can't listen on ${host}:${PORT}: ${error.message}`, 1))
server.listen(Number(PORT), host, () => {
  const { port } = server.address() as AddressInfo
  // What nobody has caught is the fault of one request; the others go on.
  process.on('uncaughtException', (error) => console.error(`not caught: ${traceOf(error)}`))
  console.log(`ready http://${/^(0\.0\.0\.0|::)$/.test(host) ? 'localhost' : host}:${port}`)
})
// With once(), a second signal of the same name has its default effect again and ends the process
// even while the API is still closing.
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => stop())

async function openApi() {
  try {
    return await openServer({ dataDir: DATA_DIR, log: console.log })
  } catch (error) {
    const { message, code, syscall } = error as NodeJS.ErrnoException
    // A damaged file, or a full disk.
    const isFile = syscall || code === 'ERR_SQLITE_ERROR'
    // System and SQLite errors are told with the folder, a refusal by its text alone; anything
    // else is thrown on with its stack.
    if (!isFile && !(error instanceof Refusal)) throw error
    console.error(isFile ? `Can't open the data in ${DATA_DIR}: ${message}` : message)
    process.exit(1)
  }
}

async function openApp() {
  if (isLive) return (await import('#server/live.ts')).serveSources(server)
  return { handle: serveFolder(APP_DIR ?? (await (await import('#server/build.ts')).buildApp())) }
}

async function stop(message = '', code = 0) {
  if (message) console.error(message)
  await api.close()
  process.exit(code)
}
