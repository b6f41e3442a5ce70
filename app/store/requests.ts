import type { Commit, FromDatabase, Port, Request } from './protocol.ts'

type WithoutId<T> = T extends unknown ? Omit<T, 'id'> : never

interface Waiting {
  receive(result: never): unknown
  resolve(result: unknown): void
  reject(error: Error): void
}

/** The questions of one thread to the database, and what it tells by itself. */
export class Requests {
  private port: Port
  private apply: (commit: Commit) => Promise<void>
  private waiting = new Map<number, Waiting>()
  private lastId = 0
  private closedFor?: string

  /** `apply` hears of every commit. Who asked for one gets his answer when `apply` is done with it. */
  constructor(port: Port, apply: (commit: Commit) => Promise<void>) {
    this.port = port
    this.apply = apply
    port.onmessage = ({ data }) => this.hear(data as FromDatabase)
  }

  /** `receive` runs the moment the answer is here, before any later message is heard. */
  send<R, T>(request: WithoutId<Request>, receive: (result: R) => T): Promise<T> {
    if (this.closedFor) return Promise.reject(new Error(this.closedFor))
    return new Promise<T>((resolve, reject) => {
      const id = ++this.lastId
      this.waiting.set(id, { receive, resolve: resolve as Waiting['resolve'], reject })
      this.port.postMessage({ ...request, id })
    })
  }

  /** Whoever waits for an answer, or asks later, gets the reason as an error. */
  close(reason: string) {
    this.closedFor = reason
    this.port.postMessage({ goodbye: true })
    this.port.close()
    for (const { reject } of this.waiting.values()) reject(new Error(reason))
    this.waiting.clear()
  }

  /** To refresh rows is to ask again, and whoever has closed needs no answer. */
  private async follow(commit: Commit) {
    try {
      await this.apply(commit)
    } catch (error) {
      if (!this.closedFor) throw error
    }
  }

  private hear(message: FromDatabase) {
    if (!('id' in message)) return void this.follow(message.commit)
    const waiting = this.waiting.get(message.id)
    this.waiting.delete(message.id)
    if (!waiting) return
    if ('error' in message) return waiting.reject(Object.assign(new Error(message.error), { name: message.name }))
    const result = waiting.receive(message.result as never)
    if (!message.commit) return waiting.resolve(result)
    this.apply(message.commit).then(() => waiting.resolve(result), waiting.reject)
  }
}
