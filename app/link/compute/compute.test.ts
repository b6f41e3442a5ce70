/*
 * Runs the same tasks through `compute` in a real Node thread and in the calling thread, and
 * expects the same answers, events and failures from both. The event listener, the session and the
 * worker factory are shared by the whole file, so hooks reset them around each test.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { diaries } from '#app/store/testing/diary.ts'
import { compute, setComputeWorker } from './compute.ts'
import { LocalWorker } from './local-worker.ts'
import { NodeWorker } from './testing/node-worker.ts'
import { DyingTask, FailingTask, session, WriteDiary } from './testing/tasks.ts'
import { UploadProgress } from './upload-progress.ts'

const heard: UploadProgress[] = []
eventBus.on(UploadProgress, (event) => heard.push(event))

beforeEach(async () => {
  heard.length = 0
  session.userId = 46
  await openLocalStore()
})

afterEach(() => setComputeWorker(() => new LocalWorker()))

// The last value of each row is what the task should report about its own thread.
describe.each([
  ['a thread of its own', () => new NodeWorker(), false],
  ['this thread', () => new LocalWorker(), true],
])('in %s', (_, makeWorker, isMainThread) => {
  beforeEach(() => setComputeWorker(makeWorker))

  test('a task has session and database, its events and its answer come back', async () => {
    const seen = await compute(new WriteDiary(), { isGlobalDispatch: true })
    // A new thread starts with user 0, so 46 can only have come with the order.
    expect(seen).toEqual({ userId: 46, count: 1, isMainThread })
    expect(heard).toEqual([new UploadProgress(0.5, 7)])
    expect(await diaries.where().count()).toBe(1)
  })

  test('a failure says why, and no answer is one', async () => {
    await expect(compute(new FailingTask())).rejects.toThrow('磁盘已满')
    // The base class yields no value, which `compute` turns into an error.
    await expect(compute(new BaseThreadStaticMethod())).rejects.toThrow('no result')
  })
})

test('events stay with the task unless they are asked for', async () => {
  setComputeWorker(() => new NodeWorker())
  await compute(new WriteDiary())
  expect(heard).toEqual([])
})

test('a worker that dies ends the wait', async () => {
  setComputeWorker(() => new NodeWorker())
  // The word comes from the exit handler of `NodeWorker`, which rejects the pending order.
  await expect(compute(new DyingTask())).rejects.toThrow('ended')
})
