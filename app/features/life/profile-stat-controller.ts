/*
 * Counts the notes, words, tags, photos, films and sounds of a calendar, and the days since its
 * first record. A live query over records and tags counts again on changes and puts the results on
 * the fields in one go, while a followed day moves the number of days on without a new count.
 * Without a calendar nothing starts, and isCounted stays false.
 */
import { dayOf, daysBetween, today, type Day } from '#app/base/time.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { inFront } from '#app/kit/navigation/in-front.ts'
import { or } from '#app/store/condition.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { noteForms } from '#protocol/names.ts'

/** What a calendar holds of its whole time. */
export class ProfileStatController extends BaseController {
  isCounted = false
  totalInspirationCount = 0
  totalTags = 0
  totalWords = 0
  totalPhotos = 0
  totalVideos = 0
  totalVoice = 0
  private firstDay?: Day
  private today = today()

  override onInit() {
    if (!this.calendar) return
    this.own(followDay((day) => (this.today = day)))
    this.own(liveQuery([dbMenstruations, dbTags], () => this.count(), (counts) => Object.assign(this, counts)))
  }

  /** Since the first record, also those on which nothing was written. Behind a flight westward that may be tomorrow's. */
  get consecutiveDays() {
    // Both ends count: 3 and 5 March lie 2 days apart, which gives 3. A first day that is still to
    // come gives 1, and no record gives 0.
    return this.firstDay ? Math.max(daysBetween(this.firstDay, this.today), 0) + 1 : 0
  }

  private async count() {
    await inFront(this)
    const ofCalendar = { calendarUuid: this.currentCalendar.uuid, isDelete: false }
    const records = dbMenstruations.where(ofCalendar)
    // Only notes count for the number and the words; the first day is taken from records of any
    // kind.
    const written = records.where(({ recordType }) => or(...noteForms.map((type) => recordType.has(type))))
    const [totalInspirationCount, totalWords, first, totalTags, kinds] = await Promise.all([
      written.count(),
      written.sum('wordCount'),
      records.min('createdAt'),
      dbTags.where(ofCalendar, ({ tagType }) => tagType.has('voiceRecord')).count(),
      records.countBy('recordType'),
    ])
    const [totalPhotos, totalVideos, totalVoice] = ['image', 'video', 'audio'].map((kind) => kinds.get(`voice_record_${kind}`) ?? 0)
    return { isCounted: true, totalInspirationCount, totalWords, firstDay: first && dayOf(first), totalTags, totalPhotos, totalVideos, totalVoice }
  }
}
