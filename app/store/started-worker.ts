import type { FileState } from './serve.ts'

/** The database worker, and what it says. */
export interface StartedWorker {
  worker: Worker
  news: MessagePort
}

/**
 * The worker may be ready, or have failed, before the page has loaded the code that hears of it. What a worker says to
 * nobody is lost; in a port it waits.
 */
export function startedWorker(worker: Worker): StartedWorker {
  const { port1, port2 } = new MessageChannel()
  const pass = (state: FileState) => port1.postMessage(state)
  worker.onmessage = ({ data }) => pass(data)
  worker.onerror = ({ message }) => pass({ state: 'failed', error: message || '应用没有下载完整，请检查网络' })
  return { worker, news: port2 }
}
