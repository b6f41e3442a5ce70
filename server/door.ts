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
  const letIn = (req: IncomingMessage, res: ServerResponse) => {
    // A body that nobody reads may never end, and each piece of it takes time.
    res.on('finish', () => void (req.complete || req.socket.destroy()))
    const giveUp = () => void (res.headersSent ? res.destroy() : res.writeHead(500).end())
    void attempt('a request', () => answer(req, res), giveUp)
  }
  const waiting = new WeakSet<Duplex>()
  server.on('request', (req, res) => {
    const { socket } = req
    if (res.socket) return letIn(req, res)
    // No browser has two that wait, and thousands would fill the memory.
    if (waiting.has(socket)) return void socket.destroy()
    // Whoever has the last byte of an answer asks again, perhaps before that is ended here.
    waiting.add(socket)
    res.once('socket', () => {
      waiting.delete(socket)
      letIn(req, res)
    })
  })
  server.on('upgrade', (req, socket, head) => {
    // Without a listener a line that breaks here would end the process.
    socket.on('error', () => socket.destroy())
    const open = () => void (connect(req, socket, head) || socket.destroy())
    void attempt('a socket', open, () => socket.destroy())
  })
}
