/*
 * Covers the lenient JSON layer: what parsing does with numbers too large to hold, how marked
 * reals are written, what each reader takes or turns down, and how maps are cleared and merged.
 */
import { expect, test, vi } from 'vitest'
import {
  clearNullValue,
  deepMerge,
  parseJson,
  real,
  toBoolean,
  toInteger,
  toList,
  toModel,
  toModelMap,
  toModels,
  toReal,
  toText,
  writeJson,
} from './json.ts'

test('nothing beyond 2^53 is rounded: numbers are left out, ids refused where they are read', () => {
  // The id is 2^53 - 1, the largest safe integer. Both numbers have 16 or more digits in a row, so
  // the parse with the reviver runs and must change neither.
  const exact = { id: 9007199254740991, ratio: 0.12345678901234567 }
  expect(parseJson(JSON.stringify(exact))).toEqual(exact)
  // 1e+300 counts as an integer in JavaScript, so it becomes null as well. 'uuid' ends in 'id', so
  // its digits survive as text.
  const rows = parseJson('[{"sum":99999999999999999999},{"sum":1e+300},{"uuid":9007199254740993}]')
  expect(rows).toEqual([{ sum: null }, { sum: null }, { uuid: '9007199254740993' }])
  expect(() => toInteger('9007199254740993')).toThrow(RangeError)
})

test('a marked real keeps its point, also after a message', () => {
  // `structuredClone` copies as `postMessage` does; a Number object comes out as a Number object,
  // while a symbol or subclass mark would be lost.
  const marked = structuredClone({ amount: real(18), rate: real(0.5), count: 18 })
  expect(writeJson(marked)).toBe('{"amount":18.0,"rate":0.5,"count":18}')
  expect(toReal(marked.amount)).toBe(18)
})

test.each([
  [toInteger, '12', 12],
  [toInteger, '12.5', undefined],
  [toInteger, 12.5, undefined],
  [toInteger, '', undefined],
  [toInteger, true, undefined],
  [toReal, '-2.5', -2.5],
  [toReal, 'NaN', undefined],
  [toBoolean, 1, true],
  [toBoolean, '1', false],
  [toBoolean, null, undefined],
  [toText, 0, '0'],
  [toText, null, undefined],
])('%o reads %j as %j', (read: (value: unknown) => unknown, value, expected) => {
  expect(read(value)).toBe(expected)
})

const readName = (json: Record<string, unknown>) => (json.name as string).toUpperCase()

test('lists and objects may come as their JSON text', () => {
  expect(toModels('[{"name":"a"}]', readName)).toEqual(['A'])
  expect(toModel('{"name":"a"}', readName)).toBe('A')
  for (const nothing of ['', 'x', null, undefined, {}, 3]) expect(toList(nothing)).toEqual([])
  for (const nothing of ['', 'no json', null, [], 3]) expect(toModel(nothing, readName)).toBeUndefined()
  // An element that is no object throws instead of being skipped, so a list never comes back
  // shorter unnoticed.
  expect(() => toModels(['a'], readName)).toThrow(TypeError)
})

test('one unreadable model does not take the others with it', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // `bad` has no name, so its reader throws and is logged; `text` is no map and is dropped
  // silently. Hence exactly one log call.
  expect(toModelMap({ good: { name: 'a' }, bad: {}, text: 'x' }, readName)).toEqual({ good: 'A' })
  expect(log).toHaveBeenCalledOnce()
})

test('clearing keeps zero and the empty text', () => {
  // A marked real has no keys of its own and would pass for an empty map, were its prototype not
  // checked.
  expect(clearNullValue({ a: null, b: [], c: {}, d: 0, e: '', f: real(1) })).toEqual({
    d: 0,
    e: '',
    f: real(1),
  })
})

test('merging goes into maps and leaves its inputs alone', () => {
  const base = { a: { x: 1, y: 2 }, list: [1, 2] }
  expect(deepMerge(base, { a: { y: 3 }, b: 4, list: [3] })).toEqual({ a: { x: 1, y: 3 }, b: 4, list: [3] })
  // Merged as a map, the marked real would lose its number; it has to be replaced whole.
  expect(writeJson(deepMerge({ weight: real(3) }, { weight: real(4) }))).toBe('{"weight":4.0}')
  expect(base).toEqual({ a: { x: 1, y: 2 }, list: [1, 2] })
})
