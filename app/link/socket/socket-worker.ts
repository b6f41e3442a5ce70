import type { SocketNews, SocketOrder } from './socket-messages.ts'
import { serveSocket } from './serve-socket.ts'

/** What the page needs of the thread that holds the socket. */
export interface SocketWorker {
  post(order: SocketOrder): void
  end(): void
}

interface Ears {
  onNews(news: SocketNews): void
  /** The thread is gone, and with it all that waited there. */
  onDeath(reason: string): void
}

/** A thread of its own keeps the link alive however busy the page is. */
function startThread({ onNews, onDeath }: Ears): SocketWorker {
  const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module', name: 'WebSocketController' })
  worker.onmessage = ({ data }: MessageEvent<SocketNews>) => onNews(data)
  worker.onerror = ({ message }) => onDeath(message)
  return {
    post: (order) => worker.postMessage(order, 'speech' in order ? [order.speech.buffer] : []),
    end: () => worker.terminate(),
  }
}

/** In Node the same code serves in this thread. */
function startHere({ onNews }: Ears): SocketWorker {
  const serve = serveSocket((news) => queueMicrotask(() => onNews(news)))
  return { post: serve.take, end: serve.close }
}

export const startSocketWorker = 'Worker' in globalThis ? startThread : startHere
