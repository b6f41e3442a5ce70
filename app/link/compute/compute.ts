import { pack, unpack } from '#app/base/packing.ts'
import type { BaseThreadStaticMethod } from '#app/base/task.ts'
import { hearThread } from '#app/base/thread.ts'
import { connection } from '#app/store/connection.ts'
import { LocalWorker } from './local-worker.ts'
import type { Answer, ComputeWorker } from './messages.ts'
import { copySession } from './session-copy.ts'

interface Options {
  /** Events that the task fires for the main thread reach its bus. */
  isGlobalDispatch?: boolean
}

let makeWorker = (): ComputeWorker => new LocalWorker()

/** The page's start names the script of its workers here; it calls `serveCompute`. */
export function setComputeWorker(make: typeof makeWorker) {
  makeWorker = make
}

/** Runs the task in a worker of its own and gives its result; none is an error. */
export async function compute<Result>(task: BaseThreadStaticMethod, options: Options = {}): Promise<Result> {
  const worker = makeWorker()
  try {
    const result = await order(worker, task, options)
    if (result === undefined || result === null) throw new Error('The task gave no result')
    return result as Result
  } finally {
    worker.terminate()
  }
}

function order(worker: ComputeWorker, task: BaseThreadStaticMethod, { isGlobalDispatch = false }: Options) {
  return new Promise<unknown>((resolve, reject) => {
    worker.onerror = ({ message }) => reject(new Error(message || 'The worker could not start'))
    worker.onmessage = ({ data }) => {
      if (!hearThread(data, { isFiring: isGlobalDispatch })) resolve(read(data as Answer))
    }
    const database = task.isInitDatabase ? connection().connect() : undefined
    const message = { task: pack(task), session: pack(copySession()), database }
    worker.postMessage(message, database ? [database] : [])
  })
}

async function read(answer: Answer) {
  if ('error' in answer) throw new Error(answer.error)
  return unpack(answer.result)
}
