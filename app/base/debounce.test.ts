/*
 * Checks that OnceRun delays the first call of a burst, drops the others and is free again after
 * success or failure. A ManualClock moves the time in the first test.
 */
import { afterEach, expect, test } from 'vitest'
import { clock, setClock } from './clock.ts'
import { OnceRun } from './debounce.ts'
import { ManualClock } from './manual-clock.ts'

afterEach(() => setClock())

test('a burst runs its first call once, and calls during the run are dropped', async () => {
  const time = new ManualClock('2024-03-05T08:00')
  setClock(time)
  const ran: string[] = []
  const once = new OnceRun()
  const call = (name: string) => void once.run(async () => (ran.push(name), clock.sleep(1000)))

  call('first')
  await time.advance(2900)
  call('second')
  expect(ran).toEqual([])
  // At 3500 ms the first call, begun at 3000, still sleeps until 4000, so the third is dropped.
  await time.advance(600)
  call('third')
  await time.advance(5000)
  expect(ran).toEqual(['first'])
  call('fourth')
  await time.advance(5000)
  expect(ran).toEqual(['first', 'fourth'])
})

test('a failure reaches its caller and frees the way', async () => {
  const once = new OnceRun()
  const fail = () => Promise.reject(new Error('no network'))
  await expect(once.run(fail, { blockDuration: 0 })).rejects.toThrow('no network')
  // Were the first failure to leave the run pending, this call would resolve without calling
  // anything.
  await expect(once.run(fail, { blockDuration: 0 })).rejects.toThrow('no network')
})
