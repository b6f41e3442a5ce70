import { setConnection } from './connection.ts'
import { Database } from './database.ts'
import { DatabaseHost } from './host.ts'
import { localPorts } from './local-ports.ts'
import { NodeEngine } from './node-engine.ts'
import type { Port } from './protocol.ts'
import { Store } from './store.ts'

/** A whole phone's database within a Node process, for tests and simulations. */
export class LocalStore {
  private host: DatabaseHost

  constructor(path?: string) {
    this.host = new DatabaseHost(new Database(new NodeEngine(path)))
  }

  connect = (): Port => {
    const [mine, theirs] = localPorts()
    this.host.connect(theirs)
    return mine
  }

  close() {
    this.host.close()
  }
}

/** Opens a database and makes it this module graph's own; without a path it lives in memory. */
export async function openLocalStore(path?: string) {
  const local = new LocalStore(path)
  const store = new Store(local.connect(), 'main')
  setConnection(store)
  await store.open()
  return { store, local }
}
