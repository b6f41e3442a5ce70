/*
 * Drives an EventGalleryController with made-up finger movements over 28 stored records, of which
 * it is first given just three. A PhotoRecordList over the same query answers the controller's
 * calls for more, while the swipes go on without waiting for it. What counts is the order in which
 * records come into view.
 */
import { shallowReactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { make } from '#app/kit/controller.ts'
import { PhotoRecordList } from '#app/services/records/photo-records.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll, setObserve } from '#app/store/row.ts'
import { EventGalleryController } from './event-gallery-controller.ts'

setObserve(shallowReactive)
vi.stubGlobal('matchMedia', () => ({ matches: true }))

/** A dozen of them were written in the same second. */
function record(_: unknown, index: number) {
  // Indexes 0 to 12 share 13 January, so among them only the uuid decides the order; index 13 gets
  // the 14th, index 27 the 28th.
  const date = `2026-01-${String(Math.max(index, 12) + 1).padStart(2, '0')} 10:00:00.000000`
  const made = DbMenstruation.of({ uuid: index + 1, calendarUuid: 7, formName: 'voice_record', date, recordType: ['voice_record_image'] })
  // Indexes 0, 3, 6 and so on have no images, hence no gallery: there any movement turns the
  // records.
  made.setContext(VoiceRecordContext.of({ images: index % 3 ? ['a.jpg', 'b.jpg'] : [] }), { key: 'voice_record' })
  return made
}

test('fast fingers reach the first record while others load, one after another', async () => {
  await openLocalStore()
  await saveAll(Array.from({ length: 28 }, record))
  const photos = dbMenstruations.where({ calendarUuid: 7 })
  // The newest three come as 28, 27, 26 and are reversed to 26, 27, 28; index 2 therefore starts
  // at 28.
  const records = (await photos.sort('-date', '-uuid').limit(3).find()).reverse()
  const list = new PhotoRecordList(photos, records)
  const argv = { records, initialIndex: 2, load: (_: DbMenstruation, way: { isPrevious: boolean }) => list.load(way) }
  const page = make(EventGalleryController, { arguments: { argv } })
  // Without a height the length of a page stays 0, and turnBy would divide by it.
  page.fit({ width: 390, height: 844 })
  const start = page.records.current.uuid
  const seen = new Set([start])
  const swipe = (dy: number) => {
    page.begin({ x: 200, y: 400 })
    page.move({ dx: 0, dy, growth: 1, at: { x: 200, y: 400 }, count: 1 })
    // No speed is given, so the distance decides: 600 of 844 pixels is 0.71 of a page, which
    // rounds to one record back.
    page.end({ x: 0, y: 0 })
    seen.add(page.records.current.uuid)
  }
  // Each poll swipes once more and then reads the uuid. At the first loaded record a swipe leads
  // nowhere, and a later one succeeds when more have come.
  await expect.poll(() => (swipe(600), page.records.current.uuid), { interval: 1 }).toBe(1)
  // A Set keeps the order of first insertion, so a skipped record or a wrong order among equal
  // dates would show here.
  expect([...seen]).toEqual(Array.from({ length: start }, (_, index) => start - index))
  page.close()
})
