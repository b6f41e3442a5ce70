/*
 * Drives the page's controller against local tables, with the upload, the photo picker, the
 * progress display and the making of files replaced by stubs. The tests open pages through one
 * helper, so a second page for the same calendar or record finds the draft that the first one
 * left. `photo` is made anew before each test and its file is stored locally, so that its deletion
 * can be observed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { isExist, loadFile } from '#app/data/file/local-copy.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make, type RouteEntry } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { PublishRecordImageController } from './publish-record-image-controller.ts'

vi.mock('#app/link/files/upload-now.ts', () => ({ uploadNow: async () => false }))
vi.mock('#app/features/photo-picker/index.ts', () => ({ pickTessalyAssets: async () => [{ id: 'beach' }] }))
vi.mock('#app/kit/feedback/progress.ts', () => ({ atWork: (work: () => unknown) => work() }))
// Reads `photo` only when it is called, and so hands out the one that the latest `beforeEach` has
// made.
vi.mock('#app/services/photos/files-of-assets.ts', () => ({ filesOfAssets: () => [photo] }))

const close = vi.fn()
let photo: DbFileInfo

/**
 * Without `argv` the draft is named after calendar 7, with a record after the uuid of that record.
 */
function open(argv?: DbMenstruation) {
  const routeEntry = { name: 'page', props: {}, close } as unknown as RouteEntry
  const current = DbCalendarUserIndex.of({ calendarUuid: 7 })
  return make(PublishRecordImageController, { arguments: { current, argv }, routeEntry, ready: Promise.resolve() })
}

beforeEach(async () => {
  close.mockClear()
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  photo = new DbFileInfo('record', { photoId: 'beach' })
  await loadFile(photo, new File(['sand'], 'beach.jpg'))
})

test('an empty page is refused and stays open; a voice note alone is a record', async () => {
  const page = open()
  await page.onSave()
  expect(close).not.toHaveBeenCalled()
  page.audioPath = 'https://family.example/upload/record/MjAyNA==/1-5.m4a'
  await page.onSave()
  expect(close).toHaveBeenCalledOnce()
  expect((await dbMenstruations.where({}).first())?.voiceRecordContext).toMatchObject({ say: '', audioPath: page.audioPath })
})

test('of a photo that stands there twice the file goes with the last one', async () => {
  const page = open()
  await page.addImage()
  await page.addImage()
  expect(page.attachments.map(({ file }) => file)).toEqual([photo, photo])
  // The first removal finds the second picture with the same file and leaves the file alone; the
  // next one finds none and deletes it.
  await page.onRemoveFile(page.attachments[0]!)
  expect(isExist(photo)).toBe(true)
  await page.onRemoveFile(page.attachments[0]!)
  expect([isExist(photo), page.attachments]).toEqual([false, []])
})

test('what was written is there when the page is opened again, unless its writer has closed it', async () => {
  const page = open()
  page.text = '春天'
  page.onSetFontBold(4.7)
  page.close()
  const next = open()
  // The weight 4.7 is cut to 4, not rounded to 5.
  expect([next.text, next.look.fontWeight]).toEqual(['春天', 4])
  await next.addImage()
  await next.onDiscard()
  next.close()
  expect([open().page.say, isExist(photo)]).toEqual(['', false])
})

test('what others write into a record while somebody changes it stands there, too, also after the end of the app', async () => {
  const first = open()
  first.text = '去海边'
  await first.onSave()
  const record = (await dbMenstruations.where({}).first())!
  const page = open(record)
  page.text = '去海边看日出'
  page.close()
  record.voiceRecordContext.say = '六点起床\n去海边'
  record.updateContext()
  await record.save()
  // The draft holds the step from 去海边 to 去海边看日出. The record has got a line above it meanwhile, so
  // only the second line is rewritten.
  await open(record).onSave()
  expect(record.say).toBe('六点起床\n去海边看日出')
})
