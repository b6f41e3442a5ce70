import type { Port } from './protocol.ts'

/** A pair of ports within one thread: copies of the messages arrive in order, after the sender's work. */
export function localPorts(): [Port, Port] {
  const [one, other] = [new LocalPort(), new LocalPort()]
  one.other = other
  other.other = one
  return [one, other]
}

class LocalPort implements Port {
  onmessage: Port['onmessage'] = null
  other?: LocalPort

  postMessage(message: unknown) {
    const { other } = this
    const data = hasPort(message) ? message : structuredClone(message)
    queueMicrotask(() => other?.onmessage?.({ data } as MessageEvent))
  }

  close() {
    if (this.other) this.other.other = undefined
    this.other = undefined
  }
}

const hasPort = (message: unknown) => typeof message === 'object' && message !== null && 'connect' in message
