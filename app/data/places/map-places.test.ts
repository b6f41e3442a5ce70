/*
 * Checks the map's place types through the readers registered under their names: what they accept,
 * what they write back, and what they refuse with a TypeError.
 */
import { expect, test } from 'vitest'
import { parseJson, writeJson, type JsonMap } from '#app/base/json.ts'
import { readerNamed } from '#app/base/types.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { FLMapViewLocation } from './map-places.ts'

const point = { latitude: 30, longitude: 120.25 }
const read = (name: string, json: JsonMap) => readerNamed(name)!(json)

// The location goes in as JSON text here, yet comes out as an object. The absent street and areas
// become '' and [], so both keys are still written.
test('a picked place is read from an object or a text, written with all its keys, and kept in a record', () => {
  const place = read('FLMapViewLocation', { location: writeJson(point) }) as FLMapViewLocation
  expect(parseJson(writeJson(place.toJson()))).toEqual({ location: point, thoroughfare: '', areasOfInterest: [] })
  const record = new DbMenstruation()
  record.setLocation(new FLMapViewLocation(place.location, '南山路'))
  expect(record).toMatchObject({ location: '30.0,120.25', locationName: '南山路' })
})

// Each row breaks one rule: a latitude as text, no location, a number among the areas, a null
// subtitle, a distance as text, no method.
test.each<[string, JsonMap]>([
  ['FLLocation', { latitude: '30.5', longitude: 120 }],
  ['FLMapViewLocation', { thoroughfare: '南山路' }],
  ['FLMapViewLocation', { location: point, areasOfInterest: [7] }],
  ['FLMapViewSearchSuggestion', { title: '西湖', subtitle: null }],
  ['FLMapViewSearchSuggestion', { title: '西湖', subtitle: '', distance: 'near' }],
  ['FLChannelType', { key: 'map' }],
])('%s refuses %j', (name, json) => expect(() => read(name, json)).toThrow(TypeError))
