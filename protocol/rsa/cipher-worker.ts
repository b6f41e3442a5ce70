/*
 * Wraps one web worker so that each job posted gives a promise. Messages carry no id: the oldest
 * waiting promise takes the next answer, so the worker must answer each job once and in order. An
 * idle timer or a worker error ends it, and the owner is told through onEnd.
 */
import type { Bytes } from '../bytes.ts'
import type { Job } from './worker.ts'

const idleTime = 30_000

/** Answers come in the order of the jobs. Ends by itself when it has had none for a while. */
export class CipherWorker {
  #worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module', name: 'cipher' })
  #waiting: PromiseWithResolvers<Bytes>[] = []
  #idle?: ReturnType<typeof setTimeout>
  #onEnd: () => void

  constructor(onEnd: () => void) {
    this.#onEnd = onEnd
    this.#worker.onmessage = ({ data }: MessageEvent<Bytes>) => this.#answer(data)
    this.#worker.onerror = ({ message }) => this.#end(new Error(message || 'the cipher worker did not start'))
  }

  get jobs() {
    return this.#waiting.length
  }

  run(job: Job) {
    clearTimeout(this.#idle)
    const answer = Promise.withResolvers<Bytes>()
    this.#waiting.push(answer)
    this.#worker.postMessage(job)
    return answer.promise
  }

  #answer(blocks: Bytes) {
    this.#waiting.shift()!.resolve(blocks)
    if (!this.jobs) this.#idle = setTimeout(() => this.#end(), idleTime)
  }

  /**
   * The idle timer calls this without an error, which is fine as nothing waits then: `run` clears
   * the timer before it adds a job.
   */
  #end(error?: Error) {
    this.#worker.terminate()
    this.#onEnd()
    for (const answer of this.#waiting) answer.reject(error)
  }
}
