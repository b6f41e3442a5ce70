/*
 * Starts a server, fills it with a family's records and has a page fetch those of the mother, then
 * write them to the bare database as the baseline. The API and the app's sources share one port,
 * so the page reaches both at its own address. The records are counted by a separate client before
 * the phone fetches, because fetchAll is told their number.
 */
import { createServer as createHttpServer } from 'node:http'
import { mkdtemp } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createServer } from 'vite'
import type * as FreshPhone from '#app/link/sync/testing/fresh-phone.ts'
import { openServer } from '#server/app.ts'
import { Client } from '#server/testing/client.ts'
import { readSmsCode } from '#server/testing/sms-code.ts'
import { openPhone } from '#tests/support/phone.ts'
import { closeLater } from '#tests/support/scope.ts'
import { people } from '../../scripts/demo/family.ts'
import { fillServer } from '../../scripts/demo/fill.ts'
import type { Figure } from './figure.ts'

/** A new phone of a family that has written a lot, against the bare database on the same rows. */
export async function measure(count = 50_000): Promise<Figure[]> {
  const { port, dataDir } = await serveEmptyApp()
  const readCode = (phone: string) => readSmsCode(dataDir, phone)
  const address = `http://localhost:${port}`
  await fillServer({ address, readCode, count, seed: 1 })
  const records = await countFor(address, people.mother.phone, readCode)
  const { page } = await openPhone({ port })
  // The call is pasted into a script as text, so its arguments must not contain quotes. The
  // browser keeps one instance of an imported module, so what open leaves in it is there for the
  // later calls.
  const call = <Result>(text: string) =>
    page.evaluate(`import('/app/link/sync/testing/fresh-phone.ts').then((phone) => phone.${text})`) as Promise<Result>

  const { phone } = people.mother
  await call(`open('${phone}')`)
  const sync = `fetchAll('${phone}', '${await readCode(phone)}', ${records})`
  const { time, longestFrame } = await call<Awaited<ReturnType<typeof FreshPhone.fetchAll>>>(sync)
  const bare = await call<number>('writeBare()')
  return [
    { name: `${records} records to a fresh phone, not the bare database`, unit: 'ms', value: time, baseline: bare, goal: 2 },
    { name: 'longest frame meanwhile', unit: 'ms', value: longestFrame, goal: 50 },
  ]
}

/** Not all records of a family are meant for everyone. */
async function countFor(address: string, phone: string, readCode: (phone: string) => string) {
  // Logs in as the same person as the phone, so the number is what that person receives, not all
  // that was filled in.
  const client = await Client.open(address)
  await client.logIn(phone, () => readCode(phone))
  return (await client.download('DbMenstruation')).length
}

/** The real server, and the app's sources behind an empty page. */
async function serveEmptyApp() {
  const dataDir = await mkdtemp(join(tmpdir(), 'sync-bench-'))
  const api = await openServer({ dataDir, log: () => {} })
  // In middleware mode vite opens no port of its own. Without watching and hot reload, no changed
  // file can reload the page in the middle of a measurement.
  const vite = closeLater(
    await createServer({ appType: 'custom', logLevel: 'warn', server: { middlewareMode: true, watch: null, hmr: false } }),
  )
  const http = createHttpServer(async (req, res) => {
    // The root is answered here, so the app doesn't start by itself and the page runs only what is
    // imported into it.
    if (req.url === '/') res.setHeader('Content-Type', 'text/html').end('<!doctype html><body></body>')
    else if (!(await api.handle(req, res))) vite.middlewares(req, res)
  })
  http.on('upgrade', (req, socket, head) => void api.upgrade(req, socket, head))
  // Port 0 lets the system pick a free one, so the number can be read only once the server
  // listens.
  await new Promise<void>((done) => http.listen(0, 'localhost', done))
  return { port: (http.address() as AddressInfo).port, dataDir }
}
