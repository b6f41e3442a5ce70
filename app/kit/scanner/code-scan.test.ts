/*
 * Runs `CodeScan` against a scripted camera and a clock that moves only when told. `begin` starts
 * a reader that holds each detection until `wait.done()` is called, `looks` feeds the camera, and
 * `lights` counts the cameras left open. The tests advance the time with `pass` and compare what
 * was seen with what is still on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { codeCamera } from '#app/platform/code-camera.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { CodeScan } from './code-scan.ts'

const video = { pause() {} } as HTMLVideoElement
const clock = new ManualClock('2024-03-10T20:00')
/** What the camera sees, one look after another; then nothing. */
let looks: string[][]
/** Cameras that are on. */
let lights = 0

function turnOn() {
  lights++
  return { preview: {}, read: async () => looks.shift() ?? [], close: () => void lights-- }
}

// `lights` isn't reset here, so each test has to end with its camera off, or the next one starts
// from a wrong count.
beforeEach(() => {
  setClock(clock)
  looks = []
  vi.spyOn(codeCamera, 'open').mockImplementation(async () => turnOn() as never)
})

/** After whatever can happen at once. */
async function pass(milliseconds: number) {
  // A real timer lets pending promises run first, so that the scan has reached its sleep before
  // the manual clock moves on.
  await new Promise((done) => setTimeout(done))
  await clock.advance(milliseconds)
}

function begin() {
  const scan = new CodeScan()
  const seen: string[] = []
  const wait = { done: () => {} }
  const ended = (async () => {
    for await (const [text] of scan.watch(video)) {
      seen.push(text!)
      await new Promise<void>((done) => (wait.done = done))
    }
  })()
  return { scan, seen, wait, ended }
}

test('a code counts once while it is held, and the camera is off until it has been dealt with', async () => {
  const held = ['a']
  // After the first 'a' the camera comes on again: 'a' at 0 ms and at 200 ms is still the held
  // one, 'b' at 300 ms is new. The 20 empty looks take 2 s, well within one pass of 10 s, and the
  // last 'a' counts because it differs from 'b'.
  looks = [held, held, [], held, ['b'], ...Array<string[]>(20).fill([]), held]
  const { scan, seen, wait, ended } = begin()
  for (const expected of ['a', 'ab', 'aba']) {
    await pass(10_000)
    expect([seen.join(''), lights]).toEqual([expected, 0])
    wait.done()
  }
  scan.close()
  await ended
})

test('the camera is off in the background, and for good when the page closes', async () => {
  const { scan, ended } = begin()
  await pass(500)
  expect(lights).toBe(1)
  lifecycle.set('paused')
  // No time passes before this check: the camera must go off within the state change itself.
  expect(lights).toBe(0)
  await pass(500)
  lifecycle.set('resumed')
  await pass(500)
  expect(lights).toBe(1)
  scan.close()
  expect(lights).toBe(0)
  await pass(500)
  await ended
})

test('the camera goes out even when the phone asks the user until after he has left', async () => {
  const answer = Promise.withResolvers<never>()
  vi.mocked(codeCamera.open).mockReturnValue(answer.promise)
  const { scan, ended } = begin()
  scan.close()
  // The camera comes on only now, after `close`, so the scan has to close it on receiving it.
  answer.resolve(turnOn() as never)
  await ended
  expect(lights).toBe(0)
})

test.each([
  ['NotAllowedError', '没有使用相机的权限，请在手机设置中打开'],
  ['NotReadableError', '相机无法打开，请稍后再试'],
])('the user reads why nothing can be scanned: %s', async (name, problem) => {
  vi.mocked(codeCamera.open).mockRejectedValue(new DOMException('', name))
  const { scan, ended } = begin()
  await vi.waitFor(() => expect(scan.problem).toBe(problem))
  // After a problem the scan sleeps until it is woken; without this `ended` would never settle.
  scan.close()
  await ended
})
