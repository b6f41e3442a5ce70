import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbWhereMenstruation, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { not } from '#app/store/condition.ts'

/** The records of a calendar that have photos or films. */
export const photoRecords = (calendar: DbAppsCalendar) =>
  dbWhereMenstruation(calendar).where({ isDelete: false }, ({ recordType }) => recordType.has('voice_record_image'))

interface Way {
  /** Before the first one of the list, wherever that lies in time. */
  isPrevious: boolean
}

const portion = 10

/** A list of them by date that grows at both ends. */
export class PhotoRecordList {
  private all: readonly DbMenstruation[]
  private readonly isNewestFirst: boolean
  private readonly calendar: DbAppsCalendar

  constructor(calendar: DbAppsCalendar, all: readonly DbMenstruation[], { isNewestFirst = false } = {}) {
    this.calendar = calendar
    this.all = all
    this.isNewestFirst = isNewestFirst
  }

  /** The whole list with further records at one end, or nothing when there are none. */
  async load({ isPrevious }: Way): Promise<readonly DbMenstruation[]> {
    const further = await this.find(isPrevious)
    if (!further.length) return []
    this.all = isPrevious ? [...further.reverse(), ...this.all] : [...this.all, ...further]
    return this.all
  }

  /** The nearest first. Several records may bear the same second. */
  private find(isPrevious: boolean) {
    const date = this.all.at(isPrevious ? 0 : -1)?.getDate()
    const known = this.all.filter((record) => record.date === date).map(({ uuid }) => uuid)
    const others = photoRecords(this.calendar).where(({ uuid }) => not(uuid.isIn(known))).limit(portion)
    return isPrevious === this.isNewestFirst
      ? others.where((record) => record.date.between(date, undefined)).sort('date', 'uuid').find()
      : others.where((record) => record.date.between('0', date)).sort('-date', '-uuid').find()
  }
}
