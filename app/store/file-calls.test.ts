/*
 * Puts a fake handle class in the browser's place, lets demandWholeCalls wrap its prototype, and
 * checks which byte counts pass and which throw.
 */
import { expect, test, vi } from 'vitest'
import { demandWholeCalls } from './file-calls.ts'

/** A file of 100 bytes whose calls answer what they are told. */
function newFile(answer: number) {
  class Handle {
    getSize() {
      return 100
    }
    read(_buffer: Uint8Array, _options: { at: number }) {
      return answer
    }
    write(_buffer: Uint8Array, _options: { at: number }) {
      return answer
    }
    truncate() {}
  }
  // Must come before demandWholeCalls, which patches the prototype of whatever class is global at
  // that moment.
  vi.stubGlobal('FileSystemSyncAccessHandle', Handle)
  demandWholeCalls()
  return new Handle()
}

// A read at 80 may answer 20, because 80 + 20 reaches the end at 100; at 0 the same 20 stops
// short. A write has no such exception.
test.for([
  { call: 'read', at: 0, answer: 40, isWhole: true },
  { call: 'read', at: 80, answer: 20, isWhole: true },
  { call: 'read', at: 0, answer: 20, isWhole: false },
  { call: 'read', at: 80, answer: 4294967292, isWhole: false },
  { call: 'write', at: 0, answer: 40, isWhole: true },
  { call: 'write', at: 80, answer: 20, isWhole: false },
  { call: 'write', at: 80, answer: 4294967292, isWhole: false },
] as const)('a $call of 40 bytes at $at of 100 that answers $answer', ({ call, at, answer, isWhole }) => {
  const attempt = () => newFile(answer)[call](new Uint8Array(40), { at })
  if (isWhole) expect(attempt()).toBe(answer)
  else expect(attempt).toThrow('instead of the whole')
})
