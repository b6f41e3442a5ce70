import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { traceOf } from './refusal.ts'

interface Inside {
  answer(req: IncomingMessage, res: ServerResponse): Promise<void>
  /** False for a socket that nobody wants. */
  connect(req: IncomingMessage, socket: Duplex, head: Buffer): boolean
  log(line: string): void
}

/** Lets requests and sockets in. Whatever goes wrong costs the one that caused it, never the server. */
export function openDoor(server: Server, { answer, connect, log }: Inside) {
  const attempt = async (what: string, work: () => void | Promise<void>, giveUp: () => void) => {
    try {
      await work()
    } catch (error) {
      log(`${what} failed: ${traceOf(error)}`)
      giveUp()
    }
  }
  server.on('request', (req, res) => {
    // The request before is still being answered: no browser asks so soon, and thousands that wait would fill the memory.
    if (!res.socket) return void req.socket.destroy()
    // A body that nobody reads may never end, and each piece of it takes time.
    res.on('finish', () => void (req.complete || req.socket.destroy()))
    const giveUp = () => void (res.headersSent ? res.destroy() : res.writeHead(500).end())
    void attempt('a request', () => answer(req, res), giveUp)
  })
  server.on('upgrade', (req, socket, head) => {
    // Without a listener a line that breaks here would end the process.
    socket.on('error', () => socket.destroy())
    const letIn = () => void (connect(req, socket, head) || socket.destroy())
    void attempt('a socket', letIn, () => socket.destroy())
  })
}
