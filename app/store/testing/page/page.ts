/*
 * Opens the store against a worker of its own and exports the handles to drive it: saving rows,
 * starting a second writing thread, taking over, and asking the bare worker. News and the call of
 * `onElsewhere` are collected in `log`.
 */
import { shallowReactive } from 'vue'
import { connection } from '#app/store/connection.ts'
import { openStore } from '#app/store/open.ts'
import { setObserve } from '#app/store/row.ts'
import { startedWorker } from '#app/store/started-worker.ts'

export { saveAll } from '#app/store/row.ts'
export { diaries, Diary } from '../diary.ts'

/** A page that holds nothing but the store. */
setObserve(shallowReactive)

const worker = startedWorker(new Worker(new URL('./database-worker.ts', import.meta.url), { type: 'module' }))
export const log: string[] = []
/**
 * Does nothing until `onElsewhere` has handed over the real function.
 */
let takeOverNow = () => {}
export const takeOver = () => takeOverNow()

export const opened = openStore(worker, {
  onElsewhere(take) {
    log.push('elsewhere')
    takeOverNow = take
  },
  onNews: (news) => log.push(news),
})

export function startWriter(first: number, count: number, portion: number) {
  const writer = new Worker(new URL('./writing-worker.ts', import.meta.url), { type: 'module' })
  const port = connection().connect()
  writer.postMessage({ port, first, count, portion }, [port])
  // The writer's only message comes after its last portion is saved, so it ends the promise.
  return new Promise((done) => (writer.onmessage = done))
}

const startBare = () => new Worker(new URL('./bare-worker.ts', import.meta.url), { type: 'module' })
let bare: Worker | undefined

/** Fills or asks the worker that has nothing but statements. */
export function askBare(question: object) {
  const worker = (bare ??= startBare())
  worker.postMessage(question)
  // There is one handler for answers, so questions must be asked one at a time: a new one replaces
  // the handler of the last.
  return new Promise((answer) => (worker.onmessage = ({ data }) => answer(data)))
}
