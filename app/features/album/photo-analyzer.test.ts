/*
 * Checks how photos are split into events, by the minutes and metres between neighbours and not by
 * the order in which they are given.
 */
import { expect, test } from 'vitest'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { analyzeEventGroups } from './photo-analyzer.ts'

const photo = (time: string, place = {}) => new DbFileInfo('importAlbum', { createDateTime: `2026-05-01 ${time}`, ...place })
const home = { latitude: 30, longitude: 120 }
/**
 * 0.0008 degrees of latitude are about 89 metres, just inside the 100 that count as one place.
 */
const garden = { latitude: 30.0008, longitude: 120 }

test('photos that follow each other, or were taken at one place, are one event', () => {
  const day = [photo('10:00:00'), photo('13:00:00', garden), photo('10:30:59'), photo('12:00:00', home), photo('11:01:59')]
  const [first, last, second, noon, third] = day
  // From 10:00:00 to 10:30:59 are 30 whole minutes, still one event; to 11:01:59 they are 31, so
  // another begins. Noon and 13:00 are joined by place alone.
  expect(analyzeEventGroups(day)).toEqual([[last, noon], [third], [second, first]])
  expect(analyzeEventGroups(day, { validTime: 60 })).toHaveLength(1)
})

test('photos of one second keep their order', () => {
  const burst = ['1', '2', '3'].map((photoId) => photo('10:00:00', { photoId }))
  expect(analyzeEventGroups(burst).flat().map(({ photoId }) => photoId)).toEqual(['1', '2', '3'])
})
