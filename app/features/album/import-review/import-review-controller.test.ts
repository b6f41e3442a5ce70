/*
 * Checks that a description typed for camera shots outlives its controller by way of a stored
 * draft.
 */
import { expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { make } from '#app/kit/controller.ts'
import { dbDrafts } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { ImportGalleryPhotoReviewController } from './import-review-controller.ts'

setObserve(shallowReactive)

test('words for shots of the camera are there again after the app has died', async () => {
  await openLocalStore()
  await openMirrors()
  // Its kind is record and not importAlbum, so it can have no note and the words go to a draft.
  const shot = Object.assign(new DbFileInfo('record'), { isFromCamera: true })
  const open = () =>
    make(ImportGalleryPhotoReviewController, { arguments: { argv: { files: [shot], first: shot, isExpanded: true } } })
  open().text = '团团第一次自己穿鞋'
  // The draft is stored some time after typing, so the second controller waits for it.
  await vi.waitFor(async () => expect(await dbDrafts.where().count()).toBe(1))
  expect(open().text).toBe('团团第一次自己穿鞋')
})
