import { eventBus } from './events.ts'
import { debugLog, setThreadName } from './log.ts'
import { pack, unpack, type Packed } from './packing.ts'
import { BaseThreadStaticMethod } from './task.ts'

/** What a worker tells the main thread beside its own messages. */
export type ThreadMessage = { fire: Packed } | { run: Packed }

interface ToMain {
  postMessage(message: ThreadMessage): void
}

let main: ToMain | undefined

export const isMainThread = () => main === undefined

/** Every worker calls this first, with its way to the main thread. */
export function enterWorker(name: string, port: ToMain) {
  setThreadName(name)
  main = port
}

/** Fires the event on the main thread's bus, from whichever thread. */
export function fireOnMain(event: object) {
  if (main) main.postMessage({ fire: pack(event) })
  else eventBus.fire(event)
}

/** Runs the task on the main thread, from whichever thread. */
export function runOnMain(task: BaseThreadStaticMethod) {
  if (main) main.postMessage({ run: pack(task) })
  else void runTask(task)
}

/** The main thread's ear for its workers; false when the message is none of these. */
export function hearThread(message: object, { isFiring = true } = {}) {
  if ('run' in message) void runTask(unpack(message.run as Packed) as BaseThreadStaticMethod)
  else if (!('fire' in message)) return false
  else if (isFiring) eventBus.fire(unpack(message.fire as Packed) as object)
  return true
}

async function runTask(task: BaseThreadStaticMethod) {
  try {
    await task.run()
  } catch (error) {
    debugLog('A task failed', { error, tag: 'thread' })
  }
}
