/*
 * Picks records of a calendar by chance and keeps them steady while the page is open. Two queries
 * can supply the candidates, photos and films of good days or words alone, and the class draws a
 * fixed number from the one it was given. Changes to the records run the draw again, but it only
 * fills places that are free, so what is shown doesn't jump.
 */
import { randomBelow } from '#app/base/random.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { not, or } from '#app/store/condition.ts'
import { liveQuery } from '#app/store/live-query.ts'

/**
 * The order counts: the album takes the first two by position, while the showcase shuts out all
 * three.
 */
const files = ['voice_record_image', 'voice_record_video', 'voice_record_audio'] as const

const recordsIn = ({ uuid: calendarUuid }: DbAppsCalendar) => dbMenstruations.where({ calendarUuid, isDelete: false })

/** The latest photos and films of good days. */
export const albumRecords = (calendar: DbAppsCalendar) =>
  recordsIn(calendar)
    .where(({ moodIndex }) => moodIndex.above(5), ({ recordType }) => or(recordType.has(files[0]), recordType.has(files[1])))
    .sort('-date')
    .limit(50)

/** Words alone, those of the best days. */
export const showcaseRecords = (calendar: DbAppsCalendar) =>
  recordsIn(calendar)
    .where(
      ({ recordType }) => recordType.has('voice_record'),
      ({ recordType }) => not(or(...files.map((file) => recordType.has(file)))),
      ({ wordCount }) => wordCount.above(0),
    )
    .sort('-moodIndex')
    .limit(100)

/** Some of these records by chance. They stay until the page is opened anew; in the place of a deleted one comes another. */
export class ChanceRecords extends BaseController {
  records: readonly DbMenstruation[] = []
  found!: FollowedRows
  readonly pages = new PageController()
  private readonly recordsIn: typeof albumRecords
  private readonly count: number

  constructor(recordsIn: typeof albumRecords, count: number) {
    super()
    this.recordsIn = recordsIn
    this.count = count
  }

  override onInit() {
    const show = (records: readonly DbMenstruation[]) => (this.records = records)
    this.found = this.own(new FollowedRows(() => liveQuery([dbMenstruations], () => this.fill(), show)))
  }

  /** On a new phone most records are still on their way. */
  private async fill() {
    const kept = this.records.filter(({ isDelete }) => !isDelete)
    // With all places taken the same array goes back, and no candidates are read. Otherwise, with
    // a count of 5, 4 kept and 30 ids left, one is drawn.
    if (kept.length === this.count) return this.records
    const known = kept.map(({ localId }) => localId)
    const ids = (await this.recordsIn(this.currentCalendar).ids()).filter((id) => !known.includes(id))
    const missing = Math.min(this.count - kept.length, ids.length)
    // Taking each drawn id out of the list keeps it from being drawn twice.
    const picked = Array.from({ length: missing }, () => ids.splice(randomBelow(ids.length), 1)[0]!)
    const read = await dbMenstruations.getMany(picked)
    return [...kept, ...read.filter((record) => record !== undefined)]
  }
}
