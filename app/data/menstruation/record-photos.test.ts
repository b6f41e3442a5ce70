/*
 * The tests edit one record as two phones would and check which photos remain. Most begin with a
 * stored record that shows photo 1; copyOf then makes the other phone's version, both sides change
 * photos through addPhotos and arrangePhotos, and arrive sends the other version through
 * mergeRows. The outcome hangs on the count of changes that each side keeps for a photo: a higher
 * count on one side means a change that the other hasn't seen.
 */
import { beforeEach, expect, test } from 'vitest'
import { add } from '#app/base/time.ts'
import { mergeRows } from '#app/link/sync/merge-rows.ts'
import { readRow } from '#app/link/sync/read-rows.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbMenstruation } from './db-menstruation.ts'
import { addPhotos, arrangePhotos } from './record-photos.ts'
import { VoiceRecordContext } from './voice-record-context.ts'

const photo = (number: number) => `https://a.test/upload/record/MjAyNC0wMw==/7-${number}.jpg?d=1`

beforeEach(() => openLocalStore())

async function sharedRecord() {
  const record = DbMenstruation.of({ formName: 'voice_record' })
  record.setContext(VoiceRecordContext.of({ say: '公园', images: [photo(1)] }), { key: 'voice_record' })
  await record.save()
  return record
}

function removePhoto(record: DbMenstruation, removed: string) {
  const { images } = record.voiceRecordContext
  arrangePhotos(record, images, images.filter((photo) => photo !== removed))
}

/**
 * Going through JSON text leaves the two records no array or attribute in common, so an edit of
 * one can't show up in the other.
 */
const copyOf = (record: DbMenstruation) => DbMenstruation.fromJson(JSON.parse(JSON.stringify(record.toJson())))

/** The server has it, but the other phone doesn't know that yet. */
async function changeHere(record: DbMenstruation, change: () => void) {
  change()
  record.isSync = true
  await record.save({ isSync: false })
}

/** Another phone's edit comes from the server; it is a minute later. */
async function arrive(theirs: DbMenstruation) {
  // The later time makes this the newer edit, the one that stands as a whole.
  theirs.updatedAt = add(theirs.updatedAt!, { minutes: 1 })
  await mergeRows({ table: 'DbMenstruation', rows: [await readRow('DbMenstruation', theirs.toJson())], road: 'push' })
}

test('a photo stays when somebody who never saw it edits the record later', async () => {
  const record = await sharedRecord()
  const theirs = copyOf(record)
  await changeHere(record, () => addPhotos(record, [photo(2)]))
  theirs.voiceRecordContext.say = '公园真好'
  addPhotos(theirs, [photo(3)])
  await arrive(theirs)
  const { say, images } = record.voiceRecordContext
  // Their text and order win. Photo 2 has count 1 here and none there, so their writer never saw
  // it, and it is put back at the end.
  expect([say, ...images]).toEqual(['公园真好', photo(1), photo(3), photo(2)])
  // With photo 2 back, the record differs from what arrived, so it counts as unsynced and newer
  // than their edit.
  expect(record.isSync).toBe(false)
  expect(record.updatedAt! > theirs.updatedAt!).toBe(true)
})

test('a photo that somebody has seen and taken out is gone, and so is one that was taken out here', async () => {
  const record = await sharedRecord()
  await changeHere(record, () => addPhotos(record, [photo(2)]))
  const theirs = copyOf(record)
  removePhoto(theirs, photo(2))
  await arrive(theirs)
  expect(record.voiceRecordContext.images).toEqual([photo(1)])
  // Their count for photo 2 is 2, put in and taken out, against 1 here. Nothing was unseen, so
  // their version stands unchanged.
  expect(record.isSync).toBe(true)

  const later = copyOf(record)
  await changeHere(record, () => removePhoto(record, photo(1)))
  addPhotos(later, [photo(3), photo(2)])
  await arrive(later)
  expect(record.voiceRecordContext.images).toEqual([photo(3), photo(2)])
})

test('a photo that was taken out elsewhere stays out when two edits are joined, though their join had it', async () => {
  const mine = await sharedRecord()
  addPhotos(mine, [photo(2)])
  const theirs = copyOf(mine)
  removePhoto(theirs, photo(2))
  const joined = copyOf(theirs)
  joined.voiceRecordContext.images = mine.voiceRecordContext.images
  // The joined record has the counts of theirs, by which the removal would seem known. Only the
  // count in mine, 1 against 2, shows that it was missed.
  joined.onJoined({ before: mine, mine, theirs })
  expect(joined.voiceRecordContext.images).toEqual([photo(1)])
})

test('a new order leaves in what was put in meanwhile, and out what was taken out', async () => {
  const record = await sharedRecord()
  addPhotos(record, [photo(2), photo(3)])
  const before = record.voiceRecordContext.images
  addPhotos(record, [photo(4)])
  removePhoto(record, photo(1))
  // By now the record shows 2, 3 and 4. Photo 1 was taken out meanwhile and stays out, 2 is
  // missing from the new order and goes, 5 is new and may stand twice, and 4, unknown to `before`,
  // is appended.
  arrangePhotos(record, before, [photo(3), photo(1), photo(5), photo(5)])
  expect(record.voiceRecordContext.images).toEqual([photo(3), photo(5), photo(5), photo(4)])
})
