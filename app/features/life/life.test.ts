/*
 * Checks the counts of a calendar, the records shown by chance and the mood of a week. The first
 * two save rows in a local store under a clock set by hand, and wait for the live queries to catch
 * up. The mood comes from a plain function that gets its records directly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { ChanceRecords, showcaseRecords } from './chance-records.ts'
import { moodOfWeek } from './mood/week-mood.ts'
import { ProfileStatController } from './profile-stat-controller.ts'

setObserve(shallowReactive)

const clock = new ManualClock('2024-03-05T20:00:00')

beforeEach(async () => {
  setClock(clock)
  await openLocalStore()
  await openMirrors()
})

test('the counts are those of one calendar without what was deleted, and follow records and midnight', async () => {
  await DbAppsCalendar.of({ uuid: 1 }).save()
  const write = async (recordType: string[], others = {}) => {
    const record = DbMenstruation.of({ calendarUuid: 1, recordType, wordCount: 5, createdAt: '2024-03-04 23:00:00.000000', ...others })
    await record.save()
    return record
  }
  // The photo with sound counts in both kinds. The weight adds nothing to the notes or words, but
  // as the oldest record it sets the first day, so 3 to 5 March make three days.
  const photo = await write(['voice_record_image', 'voice_record_audio'])
  await write([''])
  await write(['weight'], { createdAt: '2024-03-03 19:00:00.000000' })
  await write(['voice_record_video'], { isDelete: true })
  await write(['voice_record_video'], { calendarUuid: 2 })
  for (const tagType of ['voiceRecord', 'userTheme']) await DbTags.of({ calendarUuid: 1, tagType: [tagType] }).save()
  const counts = make(ProfileStatController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 1 }) } })
  const counted = () => {
    const { totalInspirationCount, totalWords, consecutiveDays, totalPhotos, totalVideos, totalVoice, totalTags } = counts
    return [totalInspirationCount, totalWords, consecutiveDays, totalPhotos, totalVideos, totalVoice, totalTags]
  }
  await vi.waitFor(() => expect(counted()).toEqual([2, 10, 3, 1, 0, 1, 1]))
  // Five hours lead from 20:00 on 5 March to 01:00 on the 6th, so the days go from 3 to 4 without
  // a new record, while the deleted photo takes its 5 words with it.
  await clock.advance(5 * 3_600_000)
  await photo.delete()
  await vi.waitFor(() => expect(counted()).toEqual([1, 5, 4, 0, 0, 0, 1]))
  counts.close()
})

test('what is shown by chance stays, whatever is written later; what is deleted goes', async () => {
  await DbAppsCalendar.of({ uuid: 1 }).save()
  const write = async () => {
    const quote = DbMenstruation.of({ calendarUuid: 1, recordType: ['voice_record'], wordCount: 5 })
    await quote.save()
    return quote
  }
  const showcase = new ChanceRecords(showcaseRecords, 2)
  const page = make(BaseController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 1 }) } })
  page.addAutoDisposeController(showcase)
  const [first, second] = [await write(), await write()]
  // Which of the two is drawn first is left to chance, so they are compared as sets.
  await vi.waitFor(() => expect(new Set(showcase.records)).toEqual(new Set([first, second])))
  const third = await write()
  await first.delete()
  // The third record didn't push in while both places were taken. Once the first is gone it is the
  // only candidate left, so here the order is certain: the kept one, then the new.
  await vi.waitFor(() => expect(showcase.records).toEqual([second, third]))
  page.close()
})

const felt = (day: number, moodIndex?: number, ...Mood: string[]) => ({
  date: `2024-03-0${day} 12:00:00.000000`,
  moodIndex,
  attribute: JSON.stringify({ GptAnalyzeResults: { Mood } }),
})

// In the last case 6, 9 and 4 have a mean of 6.33, cut to 6, and Tuesday the 5th alone has 7.5.
// The record of the 9th has no mood, yet its word still counts, which makes 开心 three.
test.each([
  ['nothing', [], { averageMood: 5, days: [], moodKeywords: [] }],
  ['one day', [felt(5, 9, '开心'), felt(5, 8)], { averageMood: 8, days: [], moodKeywords: [] }],
  [
    'two days, and words without a mood',
    [felt(5, 6, '开心', '开心'), felt(5, 9, '期待'), felt(8, 4), felt(9, undefined, '开心')],
    {
      averageMood: 6,
      days: [undefined, 7.5, undefined, undefined, 4, undefined, undefined],
      moodKeywords: [{ keyword: '开心', count: 3 }, { keyword: '期待', count: 1 }],
    },
  ],
])('the mood of a week with %s', (_, records, expected) => expect(moodOfWeek(records, '2024-03-04')).toEqual(expected))
