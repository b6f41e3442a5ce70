import { debugLog } from '#app/base/log.ts'
import { pack, unpack, type Packed } from '#app/base/packing.ts'
import type { BaseThreadStaticMethod } from '#app/base/task.ts'
import type { Answer } from './messages.ts'

/** Rebuilds the task and runs it once the thread is ready; whatever fails becomes the answer. */
export async function answer(task: Packed, ready?: Promise<unknown>): Promise<Answer> {
  try {
    await ready
    return { result: pack(await (unpack(task) as BaseThreadStaticMethod).run()) }
  } catch (error) {
    debugLog(`${task.name} failed`, { error, tag: 'compute' })
    return { error: error instanceof Error ? error.message : String(error) }
  }
}
