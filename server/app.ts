import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'

interface ServerOptions {
  dataDir: string
  log(line: string): void
}

export async function openServer(_options: ServerOptions) {
  return {
    handle: (_req: IncomingMessage, _res: ServerResponse) => false,
    upgrade: (_req: IncomingMessage, _socket: Duplex, _head: Buffer) => false,
    close: async () => {},
  }
}
