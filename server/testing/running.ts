/*
 * Starts the server behind a real HTTP port, with its data in a temporary folder, and hands tests
 * the means to use, inspect and restart it. The port stays open throughout; behind it `api` is
 * closed and replaced by `restart` and `copy`, so the address remains valid. Log lines from all
 * these runs gather in `lines`, where the login codes are found. `close` deletes the folder and so
 * has to come last.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openServer } from '../app.ts'
import { openDoor } from '../door.ts'
import { Client } from './client.ts'
import { Controls } from './controls.ts'

/** A real server on a port and a folder of its own. */
export async function runServer() {
  const dataDir = mkdtempSync(join(tmpdir(), 'server-'))
  const lines: string[] = []
  const controls = new Controls()
  const open = () => openServer({ dataDir, log: (line) => void lines.push(line), controls })
  let api = await open()
  const http = createServer()
  // The callbacks look `api` up at each request, so they reach the reopened server without being
  // set again.
  openDoor(http, {
    answer: async (req, res) => void ((await api.handle(req, res)) || res.writeHead(404).end()),
    connect: (req, socket, head) => api.upgrade(req, socket, head),
    log: (line) => void lines.push(line),
  })
  await new Promise<void>((done) => http.listen(0, 'localhost', done))
  const address = `http://localhost:${(http.address() as AddressInfo).port}`

  const filesKept = () =>
    readdirSync(dataDir, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile())

  // The space after the number keeps 138 from matching a line for 1380. The last such line counts,
  // as a phone may have asked for several codes.
  const codeFor = (phone: string) => lines.findLast((line) => line.startsWith(`sms ${phone} `))!.slice(-4)

  return {
    address,
    controls,
    lines,
    /** A new phone, logged in. */
    async phone(number: string) {
      const client = await Client.open(address)
      const { app_user_info, default_calendar } = await client.logIn(number, () => codeFor(number))
      return { client, userId: app_user_info.user_id as number, calendar: default_calendar.calendar }
    },
    /** Whether these words stand anywhere in what the server has written, even if they were deleted since. */
    holds: (words: string) => filesKept().some(({ parentPath, name }) => readFileSync(join(parentPath, name)).includes(words)),
    async restart() {
      await api.close()
      api = await open()
    },
    /** Copies its data, and answers with what sets the server back to that copy. */
    async copy() {
      const copy = `${dataDir}-copy`
      // Files are copied only while the server is closed, so none changes midway. The target is
      // removed first, or files that exist only there would survive the copying.
      const restart = async (from: string, to: string) => {
        await api.close()
        rmSync(to, { recursive: true, force: true })
        cpSync(from, to, { recursive: true })
        api = await open()
      }
      // Whichever way the files go, the server opens again on `dataDir`.
      await restart(dataDir, copy)
      return async () => {
        await restart(copy, dataDir)
        // The copy is gone after this, so it can be gone back to once.
        rmSync(copy, { recursive: true })
      }
    },
    async close() {
      http.closeAllConnections()
      http.close()
      await api.close()
      rmSync(dataDir, { recursive: true })
    },
  }
}
