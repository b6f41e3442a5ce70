import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { once } from 'node:events'

/** A phone's own way to the server. Cutting it cuts off its pages, workers and sockets alike. */
export async function openLine(farEnd: { port: number }) {
  const sockets = new Set<Socket>()
  let isCut = false
  let isSilent = false

  const server = createServer((near) => {
    if (isCut) return near.destroy()
    if (isSilent) return swallow(near)
    const far = connect(farEnd.port, 'localhost')
    join(near, far)
    join(far, near)
  })

  function join(from: Socket, to: Socket) {
    sockets.add(from)
    from.on('error', () => to.destroy()).on('close', () => {
      sockets.delete(from)
      to.destroy()
    })
    from.pipe(to)
  }

  function swallow(socket: Socket) {
    sockets.add(socket)
    socket.removeAllListeners().unpipe().on('error', () => {}).resume()
  }

  /** Nobody notices: links stay open, but nothing that is sent on them arrives any more. */
  function silence() {
    isSilent = true
    for (const socket of sockets) swallow(socket)
  }

  function cut() {
    isCut = true
    for (const socket of sockets) socket.destroy()
  }

  server.listen(0, 'localhost')
  await once(server, 'listening')
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    cut,
    silence,
    mend: () => void (isCut = isSilent = false),
    async close() {
      cut()
      await new Promise((done) => server.close(done))
    },
  }
}
