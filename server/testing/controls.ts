import type { Core } from '../core.ts'
import type { Sockets } from '../socket/sockets.ts'

/** Lost after the server has acted, sent twice (on sockets), or sent this many milliseconds later. */
type Fate = 'lost' | 'twice' | number

/** Lets a test in the same process make the network bad; nothing of it can be reached from outside. */
export class Controls {
  private fates: [name: string, fate: Fate][] = []
  private core?: Core
  private sockets?: Sockets

  attach(core: Core, sockets: Sockets) {
    this.core = core
    this.sockets = sockets
  }

  /** `name` is a request's path, or the class name of a message on the socket. */
  next(name: string, fate: Fate) {
    this.fates.push([name, fate])
  }

  push(userId: number, response: string, data: unknown) {
    this.core!.push(userId, response, data)
  }

  leaveMessage(userId: number, content: Record<string, unknown>) {
    this.core!.leaveMessage(userId, content)
  }

  cutSockets() {
    this.sockets!.close()
  }

  async carry(name: string, send: () => void, lose: () => void) {
    const index = this.fates.findIndex(([it]) => it === name)
    const [, fate] = index < 0 ? [] : this.fates.splice(index, 1)[0]!
    if (fate === 'lost') return lose()
    if (typeof fate === 'number') await new Promise((done) => setTimeout(done, fate))
    send()
    if (fate === 'twice') send()
  }
}
