import { setClock, type Clock } from '#app/base/clock.ts'
import { setRandom } from '#app/base/random.ts'
import { files } from '#app/platform/files.ts'
import type { FileStore } from '#app/platform/storage/file-store.ts'
import { setHttpTransport, type HttpTransport } from '#app/link/http/transport.ts'
import { setSocketTransport, type SocketTransport } from '#app/link/socket/socket-transport.ts'

/** What a thread of a simulated phone has of the world. */
export interface Surroundings {
  clock: Clock
  random(): number
  http: HttpTransport
  socket: SocketTransport
  /** The photos and recordings of the phone. */
  disk: FileStore
}

export function enterWorld({ clock, random, http, socket, disk }: Surroundings) {
  setClock(clock)
  setRandom(random)
  setHttpTransport(http)
  setSocketTransport(socket)
  files.keepIn(disk)
}
