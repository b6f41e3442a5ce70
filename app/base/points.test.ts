/*
 * Checks the stored text of a place against its wire form, in both directions.
 */
import { expect, test } from 'vitest'
import { toPoint, toPointMap } from './points.ts'

test('places go both ways, and no place is 0/0', () => {
  expect(toPoint({ lng: 121.5 })).toBe('0,121.5')
  // 0/0 means no place, and '31.2,121.5' is already the stored form, not JSON of a map.
  for (const nothing of [toPointMap(null), '31.2,121.5', null]) expect(toPoint(nothing)).toBeUndefined()
  expect(toPointMap('31.2,121.5')).toEqual({ lat: 31.2, lng: 121.5 })
  for (const nothing of [null, '', '31.2', 'a,b']) expect(toPointMap(nothing)).toEqual({ lat: 0, lng: 0 })
})
