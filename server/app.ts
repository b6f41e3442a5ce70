/*
 * Assembles the running server from a data folder and returns its request handler, its upgrade
 * handler and a close function; it doesn't listen on a port itself. The folder is created and
 * taken first, then the core is built on the database in it. Requests and sockets share one site
 * object with the core, the keys and the optional controls, so both work on the same state.
 */
import { chmodSync, closeSync, existsSync, mkdirSync, openSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { openMinds } from './assistant/model/open-minds.ts'
import { openConsole } from './console.ts'
import { Core } from './core.ts'
import { followUnusedFiles } from './files/unused-files.ts'
import { handle } from './http/handle.ts'
import { loadKeys } from './keys.ts'
import { takeFolder } from './own-folder.ts'
import { traceOf } from './refusal.ts'
import type { Server } from './server.ts'
import { Sockets } from './socket/sockets.ts'
import type { Controls } from './testing/controls.ts'
import { realWorld } from './world.ts'

interface ServerOptions {
  dataDir: string
  log?: (line: string) => void
  controls?: Controls
}

/** Only its owner reads it. What SQLite makes beside the database gets the same rights. */
function openFolder(folder: string) {
  const database = join(folder, 'server.db')
  // Append mode creates a missing file and leaves the content of an existing one alone. The mode
  // given here counts only at creation, so the loop below sets it again for files that were there
  // before.
  closeSync(openSync(database, 'a', 0o600))
  for (const ending of ['', '-wal', '-shm'])
    if (existsSync(database + ending)) chmodSync(database + ending, 0o600)
  return database
}

/**
 * A failure here is only logged, so the server still opens when the space can't be cleaned.
 */
function cleanUnusedSpace({ database, world }: Server) {
  try {
    database.cleanUnusedSpace()
  } catch (error) {
    world.log(`unused space stays as it is: ${traceOf(error)}`)
  }
}

/** Opens the server on a folder. Whoever owns the port passes it requests and keeps what it leaves. */
export async function openServer({ dataDir, log = console.log, controls }: ServerOptions) {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  const leaveFolder = takeFolder(dataDir)
  const core = new Core({
    database: openFolder(dataDir),
    world: { ...realWorld, log },
    catalogueFile: join(import.meta.dirname, '../public/assets/apps_list.json'),
    wechatStub: process.env.WECHAT_STUB === 'on',
    newVersion: process.env.NEW_VERSION,
    minds: await openMinds(process.env),
  })
  cleanUnusedSpace(core.server)
  const site = { core, keys: await loadKeys(core.server), controls }
  const sockets = new Sockets(site)
  const cancelFollowing = followUnusedFiles(core.server)
  controls?.attach(core, sockets)
  const closeConsole = openConsole(core, dataDir)
  return {
    handle: (req: IncomingMessage, res: ServerResponse) => handle(site, req, res),
    upgrade: (req: IncomingMessage, socket: Duplex, head: Buffer) => sockets.upgrade(req, socket, head),
    async close() {
      closeConsole()
      cancelFollowing()
      sockets.close()
      core.close()
      leaveFolder()
    },
  }
}
