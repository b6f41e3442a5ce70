/**
 * Pairs questions with answers across the message channel of a worker. Asking parks a promise
 * under a fresh id and posts the question; the worker's side posts the result or the error back
 * under that id, so answers may arrive in any order.
 */
interface Answer {
  id: number
  result?: unknown
  error?: Error
}

/** A worker to which questions are put, and which starts with the first one; `answerWith` is its other side. */
export class AskedWorker<Question> {
  private readonly start: () => Worker
  private worker?: Worker
  private lastId = 0
  private readonly waiting = new Map<number, PromiseWithResolvers<unknown>>()

  constructor(start: () => Worker) {
    this.start = start
  }

  ask<Result>(question: Question, transfer: Transferable[] = []) {
    const id = ++this.lastId
    const answer = Promise.withResolvers<unknown>()
    this.waiting.set(id, answer)
    this.worker ??= this.open()
    this.worker.postMessage({ id, question }, transfer)
    return answer.promise as Promise<Result>
  }

  /** For one that has said all. The next question starts another. */
  end() {
    this.worker?.terminate()
    this.worker = undefined
  }

  private open() {
    const worker = this.start()
    worker.onmessage = ({ data }: MessageEvent<Answer>) => this.settle(data)
    worker.onerror = ({ message }) => this.fail(new Error(message))
    return worker
  }

  private settle({ id, result, error }: Answer) {
    const answer = this.waiting.get(id)!
    this.waiting.delete(id)
    if (error) answer.reject(error)
    else answer.resolve(result)
  }

  private fail(error: Error) {
    // The broken worker goes first, so that a later question starts a new one. The event names no
    // question, so all that wait are rejected.
    this.end()
    for (const answer of this.waiting.values()) answer.reject(error)
    this.waiting.clear()
  }
}

export function answerWith<Question>(answer: (question: Question) => unknown) {
  addEventListener('message', async ({ data }: MessageEvent<{ id: number; question: Question }>) => {
    const { id, question } = data
    try {
      // Awaited inside the try, so a rejected promise also goes back as an error.
      postMessage({ id, result: await answer(question) })
    } catch (error) {
      postMessage({ id, error })
    }
  })
}
