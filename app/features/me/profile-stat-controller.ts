/*
 * Counts what one calendar holds, once, when the page starts: records, words, photos, films,
 * voice, tags and days. The queries start from one shared filter, run side by side, and their
 * results reach the fields together. Without a calendar the zeros stay.
 */
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { or } from '#app/store/condition.ts'
import { daysSince } from './days-since.ts'

const inspirations = ['voice_record', '', 'voice_record_image', 'voice_record_video', 'voice_record_audio']

/** What a calendar holds of its whole time, as it was when somebody looked. */
export class ProfileStatController extends BaseController {
  totalInspirationCount = 0
  totalTags = 0
  /** Since the first record, also those on which nothing was written. */
  consecutiveDays = 0
  totalWords = 0
  totalPhotos = 0
  totalVideos = 0
  totalVoice = 0

  override async onInit() {
    if (!this.calendar) return
    const ofCalendar = { calendarUuid: this.calendar.uuid, isDelete: false }
    const records = dbMenstruations.where(ofCalendar)
    // Joined with "or", so a record with several of these types still counts once.
    const written = records.where(({ recordType }) => or(...inspirations.map((type) => recordType.has(type))))
    const countWith = (kind: string) => records.where(({ recordType }) => recordType.hasPart(kind)).count()

    // The names stand in the order of the queries below; move both together.
    const [totalInspirationCount, totalWords, first, totalTags, totalPhotos, totalVideos, totalVoice] = await Promise.all([
      written.count(),
      written.sum('wordCount'),
      records.min('createdAt'),
      dbTags.where(ofCalendar, ({ tagType }) => tagType.has('voiceRecord')).count(),
      countWith('voice_record_image'),
      countWith('voice_record_video'),
      countWith('voice_record_audio'),
    ])
    // The first day itself counts: 0 days since gives 1, 6 give 7. Without a record it is 0.
    const consecutiveDays = first ? daysSince(first) + 1 : 0
    Object.assign(this, { totalInspirationCount, totalWords, consecutiveDays, totalTags, totalPhotos, totalVideos, totalVoice })
  }
}
