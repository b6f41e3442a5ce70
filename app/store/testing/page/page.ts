import { shallowReactive } from 'vue'
import { connection } from '#app/store/connection.ts'
import { openStore } from '#app/store/open.ts'
import { saveAll, setObserve } from '#app/store/row.ts'
import { diaries, Diary } from '../diary.ts'

setObserve(shallowReactive)

const worker = new Worker(new URL('./database-worker.ts', import.meta.url), { type: 'module' })
const log: string[] = []
let takeOver = () => {}

const opened = openStore(worker, {
  onElsewhere(take) {
    log.push('elsewhere')
    takeOver = take
  },
  onTaken: () => log.push('taken'),
})

const page = { diaries, Diary, saveAll, connection, opened, log, takeOver: () => takeOver(), startWriter, askBare }
export type StorePage = typeof page
Object.assign(window, page)

function startWriter(first: number, count: number, portion: number) {
  const writer = new Worker(new URL('./writing-worker.ts', import.meta.url), { type: 'module' })
  const port = connection().connect()
  writer.postMessage({ port, first, count, portion }, [port])
  return new Promise((done) => (writer.onmessage = done))
}

const bare = new Worker(new URL('./bare-worker.ts', import.meta.url), { type: 'module' })

/** Fills or asks the worker that has nothing but statements. */
function askBare(question: object) {
  bare.postMessage(question)
  return new Promise((answer) => (bare.onmessage = ({ data }) => answer(data)))
}
