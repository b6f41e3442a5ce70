/*
 * Fills the database with voice records and then has their totals worked out twice, by the
 * profile's controller in lookBack and by plain totals on the connection in ask. fillGallery and
 * fillLife both leave the writing to fill and differ in the calendar and in the photo function
 * they hand it. lookBack and ask look at the calendar of current, which fillLife saves, so
 * fillLife has to come before them.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { DbAppsCalendar, dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { localPathOf } from '#app/data/file/file-reference.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { ProfileStatController } from '#app/features/life/profile-stat-controller.ts'
import { make } from '#app/kit/controller.ts'
import { files } from '#app/platform/files.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { or } from '#app/store/condition.ts'
import { connection } from '#app/store/connection.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'

const portion = 500
const formName = 'voice_record'
const current = DbCalendarUserIndex.of({ calendarUuid: 7, uuid: 17 })

/** Ten for each day, today first. */
async function fill({ uuid, remoteId }: DbAppsCalendar, count: number, photoOf: (index: number) => string | undefined) {
  const newRecord = (index: number) => {
    // Entries 0 to 9 are of today, entry 25 is two days old, and 1,000 entries reach back 99 days.
    const place = { calendarUuid: uuid, calendarId: remoteId ?? 0, date: add(now(), { days: -Math.floor(index / 10) }) }
    const record = DbMenstruation.of({ ...place, uuid: generateUniqueId2(), remoteId: index + 1, formName, wordCount: 12, isSync: true })
    // Without a photo the inner empty array is flattened away, so images is empty and holds no
    // undefined; an address becomes a list of one.
    const context = VoiceRecordContext.of({ say: `今天去了公园，走了 ${index} 步`, images: [photoOf(index) ?? []].flat() })
    record.setContext(context, { key: formName })
    // Asked of the context once its images are in it. The conditions in written compare this
    // field, so it must agree with the content.
    record.recordType = context.getRecordType()
    return record
  }
  for (let first = 0; first < count; first += portion) {
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newRecord(first + index)), { isSync: false, silent: true })
  }
}

/** Leaves a photo on the phone and answers with its address. */
async function takePhoto({ userId = 0 }: DbAppsCalendar, uniqueNumber: number) {
  // Numbers 1 to 12 give heights from 650 to 1,200 at the same width, so each photo has its own
  // proportions.
  const [width, height] = [900, 600 + uniqueNumber * 50]
  const canvas = new OffscreenCanvas(width, height)
  const brush = canvas.getContext('2d')!
  for (let line = 0; line < height; line += 10) {
    // The hue moves on by 10 with each stripe, and the photo's number shifts the first one, so no
    // two of the dozen begin with the same colour.
    brush.fillStyle = `hsl(${line + uniqueNumber * 20} 60% 60%)`
    brush.fillRect(0, line, width, 10)
  }
  const photo = await canvas.convertToBlob({ type: 'image/jpeg' })
  // The file is stored before its address is handed out, under the same user and number that the
  // address carries.
  await files.write(localPathOf({ userId, uniqueNumber, fileExt: 'jpg' }), photo)
  return `http://localhost/upload/photo/${userId}-${uniqueNumber}.jpg?original_size=${width}x${height}`
}

/** In the calendar of the user who has logged in, who has taken a dozen photos and shows them again and again. */
export async function fillGallery(count: number) {
  await temporalReady
  await openDatabase(() => {})
  // A calendar must already be stored, as nothing here makes one.
  const calendar = (await dbAppsCalendars.where().first())!
  const photos = await Promise.all(Array.from({ length: 12 }, (_, index) => takePhoto(calendar, index + 1)))
  // Record 12 shows the first photo again.
  await fill(calendar, count, (index) => photos[index % photos.length])
}

export async function fillLife(count: number) {
  await temporalReady
  await openDatabase(() => {})
  await openMirrors()
  const calendar = DbAppsCalendar.of({ uuid: current.calendarUuid })
  await saveAll([calendar, current])
  // Only multiples of 5 get a photo, which makes two of each day's ten.
  await fill(calendar, count, (index) => (index % 5 ? undefined : 'photo.jpg'))
}

/** All counts of the page. */
export async function lookBack() {
  const counts = make(ProfileStatController, { arguments: { current } })
  // Settles when the callback for totalPhotos first runs; further calls of done change nothing.
  // The controller is closed only after that.
  await new Promise<void>((done) => counts.addEver(() => counts.totalPhotos, () => done()))
  counts.close()
}

const records = dbMenstruations.where({ calendarUuid: current.calendarUuid, isDelete: false })
const written = records.where(({ recordType }) =>
  or(...['voice_record', '', 'voice_record_image', 'voice_record_video', 'voice_record_audio'].map((type) => recordType.has(type))),
)

/** The same counts as the database has them. */
export const ask = () =>
  Promise.all([
    connection().read(written.data, { total: 'count', of: 'localId' }),
    connection().read(written.data, { total: 'sum', of: 'wordCount' }),
    connection().read(records.data, { total: 'min', of: 'createdAt' }),
    connection().read(records.data, { total: 'count', of: 'localId', by: 'recordType' }),
  ])
