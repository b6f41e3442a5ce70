/*
 * Tests the photo manager's controller without its view, on a record saved in the local store.
 * Each test begins with a new record of two photos and a page already in edit mode, then changes
 * the selection or the record and looks at what the page holds.
 */
import { shallowReactive } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { arrangePhotos } from '#app/data/menstruation/record-photos.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { make } from '#app/kit/controller.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { PhotoManagerController } from './photo-manager-controller.ts'

// An empty module takes the picker's place, so none of its code is loaded for these tests.
vi.mock('#app/features/photo-picker/index.ts', () => ({}))
setObserve(shallowReactive)

let record: DbMenstruation
let page: PhotoManagerController

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  record = DbMenstruation.of({ formName: 'voice_record' })
  record.setContext(VoiceRecordContext.of({ images: ['a.jpg', 'b.jpg'] }), { key: 'voice_record' })
  await record.save()
  page = make(PhotoManagerController, { arguments: { argv: record } })
  page.toggleEditMode()
})
afterEach(() => page.close())

test('photos that could not be taken out are there and chosen as before, and the user knows', async () => {
  page.toggleImageSelection('a.jpg')
  // Rejects a single save. The second deletion reaches the real one and succeeds with the
  // selection that was kept, without choosing again.
  vi.spyOn(record, 'save').mockRejectedValueOnce(new Error('disk full'))
  await page.deleteSelectedImages()
  expect(page).toMatchObject({ images: ['a.jpg', 'b.jpg'], selectedImages: ['a.jpg'], isEditMode: true })
  expect(notices.length).toBe(1)
  await page.deleteSelectedImages()
  expect(page.images).toEqual(['b.jpg'])
})

test('choosing ends with the last photo, whoever takes that out', () => {
  // The photos are taken out past the page's own deletion, and nothing is awaited, so edit mode
  // must end in the same turn.
  arrangePhotos(record, page.images, [])
  expect(page.isEditMode).toBe(false)
})

test('of a photo that stands there twice one stays', async () => {
  record.voiceRecordContext.images = ['a.jpg', 'b.jpg', 'a.jpg']
  // Index 2 is the second "a.jpg". One chosen place takes out one occurrence, not every photo of
  // that name.
  page.toggleImageSelection(page.places[2]!)
  expect(page.selectedImages.length).toBe(1)
  await page.deleteSelectedImages()
  expect(page.images).toEqual(['a.jpg', 'b.jpg'])
})
