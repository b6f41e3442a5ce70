import type { EnumOf } from '#app/base/enums.ts'
import { dayOf, dayStart, now, today, type WallTime } from '#app/base/time.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { rangeOf, week, type DateRange } from '#app/kit/charts/periods.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { countPages, timesOn } from '#app/services/records/day-pages.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { averageInterval, countDays, countHours, noStatistics, type MonthlyStatistics } from './statistics.ts'

/** What is shown: the hours of the range's days, or the days of a week, a month, a year. */
export const HeatDimension = { hour: 'hour', day: 'day', week: 'week', month: 'month', year: 'year' } as const
export type HeatDimension = EnumOf<typeof HeatDimension>

/** How the last record is told: how long ago it was, or when. */
export const LastTimeType = { count: 'count', time: 'time' } as const
export type LastTimeType = EnumOf<typeof LastTimeType>

/** Counts the records under a tag. Whoever sets what is counted calls `updateHeatData` afterwards. */
export class HeatController extends BaseController {
  dimension: HeatDimension = HeatDimension.week
  tag?: DbTags
  tags: readonly string[] = []
  dateRange: DateRange = rangeOf(week)
  /** Days outside the range count as well. */
  isAllTime = false
  /** None while they are counted for the first time. */
  statistics?: MonthlyStatistics
  lastTimeType: LastTimeType = LastTimeType.count
  counting?: FollowedRows

  updateHeatData() {
    this.drop(this.counting)
    this.statistics = undefined
    const show = (statistics: MonthlyStatistics) => (this.statistics = statistics)
    this.counting = this.own(new FollowedRows(() => liveQuery([dbMenstruations], () => this.loadData(), show)))
  }

  /** All that may be counted, whatever its time. */
  protected get records() {
    return MenstruationServices.buildNotesMenstruationsQuery(this.tag, this.tags, this.currentCalendar)
  }

  private async loadData(): Promise<MonthlyStatistics> {
    if (!this.tag && !this.tags.length) return noStatistics
    return this.dimension === HeatDimension.hour ? this.loadHours() : this.loadDays()
  }

  private async loadDays() {
    const { start, end } = this.dateRange
    const pages = timesOn(dayOf(start), dayOf(end))
    const records = this.isAllTime ? this.records : this.records.where(({ date }) => date.between(...pages))
    const [days, lastRecordDate] = await Promise.all([countPages(records), lastDate(records)])
    return { ...countDays(days), lastRecordDate }
  }

  private async loadHours() {
    const { start, end } = this.dateRange
    const records = this.records.where(({ date }) => date.between(start, end))
    const todays = records.where(({ date }) => date.between(dayStart(today()), now())).sort('date')
    const [hours, lastRecordDate, times] = await Promise.all([
      records.countBy('date', 13),
      lastDate(records),
      todays.values('date') as Promise<WallTime[]>,
    ])
    return {
      ...countDays(hours),
      hourlyData: countHours(hours),
      lastRecordDate,
      lastRecordTime: times.at(-1),
      averageIntervalTime: averageInterval(times),
    }
  }
}

type Records = ReturnType<typeof MenstruationServices.buildNotesMenstruationsQuery>

/** What is planned hasn't been recorded yet. */
const lastDate = (records: Records) => records.where(({ date }) => date.between('0', now())).max('date')
