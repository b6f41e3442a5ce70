import { randomBelow } from '#app/base/random.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { not, or } from '#app/store/condition.ts'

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

/** Some of these records by chance. They stay until the page is opened anew. */
export class ChanceRecords extends BaseController {
  records: readonly DbMenstruation[] = []
  readonly pages = new PageController()
  readonly found: MoreRows

  constructor(recordsIn: typeof albumRecords, count: number) {
    super()
    this.found = new MoreRows(async () => {
      const ids = await recordsIn(this.currentCalendar).ids()
      const picked = Array.from({ length: Math.min(count, ids.length) }, () => ids.splice(randomBelow(ids.length), 1)[0]!)
      const read = await dbMenstruations.getMany(picked)
      this.records = read.filter((record) => record !== undefined)
      return false
    })
  }

  override onInit() {
    return this.found.load()
  }
}
