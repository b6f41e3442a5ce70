import { vi } from 'vitest'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { runServer } from '#server/testing/running.ts'
import { openSession } from '../session/open-session.ts'

/** A server, and the test's own modules as a new phone of it. */
export async function runWithServer() {
  const server = await runServer()
  vi.stubGlobal('location', new URL(server.address))
  await openLocalStore()
  await openMirrors()
  await openSession()
  return server
}
