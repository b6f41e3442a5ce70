/*
 * Holds the tasks and the session that the compute tests use. Both the test and the worker's
 * script import it, so each thread has its own `session` object and registers the same types.
 */
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { fireOnMain, isMainThread } from '#app/base/thread.ts'
import { registerType } from '#app/base/types.ts'
import { Diary, diaries } from '#app/store/testing/diary.ts'
import { UploadProgress } from '../upload-progress.ts'
import { provideSession } from '../session-copy.ts'

export const session = { userId: 0 }

provideSession({
  snapshot: () => session,
  restore: (copy) => Object.assign(session, copy),
})

/** Writes a diary entry, tells of its progress, and answers with what it saw in its thread. */
export class WriteDiary extends BaseThreadStaticMethod {
  static override readonly typeName = 'WriteDiary'
  /**
   * Makes `compute` connect a database port and send it along with the order.
   */
  override isInitDatabase = true

  override async run() {
    // Fired before the save, so the event reaches the main thread ahead of the answer.
    fireOnMain(new UploadProgress(0.5, 7))
    await Diary.of({ title: '来自另一个线程' }).save()
    return { userId: session.userId, count: await diaries.where().count(), isMainThread: isMainThread() }
  }
}

export class FailingTask extends BaseThreadStaticMethod {
  static override readonly typeName = 'FailingTask'

  override async run() {
    throw new Error('磁盘已满')
  }
}

export class DyingTask extends BaseThreadStaticMethod {
  static override readonly typeName = 'DyingTask'

  override async run() {
    // In a Node worker this ends the thread and not the process, so no answer is ever posted; in
    // the main thread it would end the test run.
    process.exit(1)
  }
}

for (const type of [WriteDiary, FailingTask, DyingTask]) registerType(type)
