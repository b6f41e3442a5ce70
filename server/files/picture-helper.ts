import { type ChildProcess, fork } from 'node:child_process'
import { join } from 'node:path'
import type { Task } from './shrink.ts'

const [idleTime, longestWork] = [10_000, 60_000]

interface Helper {
  process: ChildProcess
  answer: PromiseWithResolvers<Uint8Array | null>
}

let helper: Helper | undefined
let timer: NodeJS.Timeout | undefined

/** One picture after another. Gives nothing for one that can't be shrunk; fails when it broke the helper. */
export async function shrink(task: Task) {
  helper ??= start()
  endAfter(longestWork)
  helper.answer = Promise.withResolvers()
  helper.process.send(task)
  return helper.answer.promise.finally(() => endAfter(idleTime))
}

/** It doesn't keep the server running, and ends with it. */
function start() {
  const process = fork(join(import.meta.dirname, 'shrink.ts'), { serialization: 'advanced', execArgv: [] })
  const started: Helper = { process, answer: Promise.withResolvers() }
  process.unref()
  process.channel!.unref()
  process.on('message', (small: Uint8Array | null) => started.answer.resolve(small))
  process.on('error', started.answer.reject)
  process.on('exit', (code, signal) => {
    if (helper === started) helper = undefined
    started.answer.reject(new Error(`The helper ended with ${signal ?? code}`))
  })
  return started
}

/** Its memory is free again. */
function endAfter(milliseconds: number) {
  clearTimeout(timer)
  timer = setTimeout(() => {
    helper?.process.kill()
    helper = undefined
  }, milliseconds).unref()
}
