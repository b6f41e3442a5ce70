import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CodeScan } from './code-scan.ts'

const video = { readyState: 4, HAVE_CURRENT_DATA: 2 } as HTMLVideoElement
/** What the camera sees, one look after another. */
let looks: string[][]
let answer: PromiseWithResolvers<MediaStream>
const stop = vi.fn()
const stream = { getTracks: () => [{ stop }] } as unknown as MediaStream

class Detector {
  static getSupportedFormats = async () => ['qr_code']
  detect = async () => (looks.shift() ?? []).map((rawValue) => ({ rawValue }))
}

beforeEach(() => {
  looks = []
  answer = Promise.withResolvers()
  stop.mockClear()
  vi.stubGlobal('BarcodeDetector', Detector)
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: () => answer.promise } })
})
afterEach(() => vi.unstubAllGlobals())

function begin() {
  const scan = new CodeScan()
  const heard: string[] = []
  return { scan, heard, ended: scan.run(video, (text) => heard.push(text)) }
}

test('a code is told once while it is held, and again when it comes back', async () => {
  looks = [['a'], ['a'], [], ['a'], ['b']]
  const { scan, heard, ended } = begin()
  answer.resolve(stream)
  await vi.waitFor(() => expect(heard).toEqual(['a', 'a', 'b']), 10_000)
  scan.close()
  await ended
  expect(stop).toHaveBeenCalled()
})

test('the camera goes out even when the phone asks the user until after he has left', async () => {
  const { scan, ended } = begin()
  scan.close()
  answer.resolve(stream)
  await ended
  expect(stop).toHaveBeenCalled()
})

test.each([
  ['NotAllowedError', '没有使用相机的权限，请在手机设置中打开'],
  ['NotReadableError', '相机无法打开，请稍后再试'],
])('the user reads why nothing can be scanned: %s', async (name, problem) => {
  const { scan, ended } = begin()
  answer.reject(new DOMException('', name))
  await ended
  expect(scan.problem).toBe(problem)
})
