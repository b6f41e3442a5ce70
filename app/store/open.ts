import { debugLog } from '#app/base/log.ts'
import { setConnection } from './connection.ts'
import type { Port } from './protocol.ts'
import type { FileNews, FileState, ToWorker } from './serve.ts'
import type { StartedWorker } from './started-worker.ts'
import { Store } from './store.ts'

interface FileHearer {
  /** The app is open in another tab or window; `takeOver` closes it there and goes on here. */
  onElsewhere(takeOver: () => void): void
  onNews(news: FileNews): void
}

/** Opens the records for this page. The worker is started before anything else, so that they are soon there. */
export async function openStore({ worker, news }: StartedWorker, { onElsewhere, onNews }: FileHearer): Promise<Store> {
  const send = (message: ToWorker, transfer: Transferable[] = []) => worker.postMessage(message, transfer)
  const { port1, port2 } = new MessageChannel()
  send({ connect: port2 }, [port2])
  const store = new Store(port1 as unknown as Port, 'main')
  void navigator.storage.persist()

  await new Promise<void>((resolve, reject) => {
    news.onmessage = ({ data }: MessageEvent<FileState>) => {
      if (data.state === 'open') resolve()
      else if (data.state === 'elsewhere') onElsewhere(() => send({ takeOver: true }))
      else if (data.state === 'failed') {
        debugLog('The database worker failed', { error: data.error, tag: 'store' })
        reject(new Error(data.error))
      } else {
        if (data.state === 'taken') store.close('应用已在其他窗口打开')
        onNews(data.state)
      }
    }
  })
  return joinStore(store)
}

/** For workers: the port comes from `connection().connect()` of another thread. */
export const openStorePort = (port: MessagePort, threadName: string) =>
  joinStore(new Store(port as unknown as Port, threadName))

async function joinStore(store: Store) {
  setConnection(store)
  await store.open()
  return store
}
