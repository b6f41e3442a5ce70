import { writeJson } from '#app/base/json.ts'
import { dayOf, dayStart, today, type Day } from '#app/base/time.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { HeatController } from '#app/features/charts/index.ts'
import type { DateRange } from '#app/kit/charts/periods.ts'
import { BaseController } from '#app/kit/controller.ts'
import { KeywordChoice } from '#app/kit/controls/keyword-choice.ts'
import { followDay, followPage } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { currentDay, timesOn } from '#app/services/records/day-pages.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { editTag } from '../edit-tag.ts'
import { figuresOf } from './figures.ts'
import { TimeRange, timeRanges } from './time-ranges.ts'

/** So many cards are shown; all records count. */
const mostCards = 100

/** What was recorded under a tag in some period, and what the values in those records come to. */
export class TagsController extends BaseController<DbTags> {
  tag!: DbTags
  isTagsExpanded = false
  records?: QueryRows<DbMenstruation>
  counting?: FollowedRows
  figures: ReturnType<typeof figuresOf> = { values: [], distributions: [] }
  /** Nothing was ever recorded under the tag. */
  noRecords = false
  readonly heat = new HeatController()
  readonly keywords = new KeywordChoice(() => this.tag)
  /** `turnedTo` is another week, month or year than today's. */
  private period: { name: TimeRange; turnedTo?: DateRange } = { name: TimeRange.week }
  private today: Day = today()
  /** A late night still belongs to the week of the evening before. */
  private page: Day = currentDay()

  override onInit() {
    this.tag = this.argv
    this.addAutoDisposeController(this.heat)
    this.own(followDay((day) => (this.today = day)))
    this.own(followPage((page) => (this.page = page)))
    this.addEver(() => writeJson([this.tag.localId, this.keywords.all, this.keywords.chosen, this.period.name, this.dateTimeRange]), () => this.load())
    this.load()
  }

  get selectedTimeRange() {
    return this.period.name
  }

  get dateTimeRange(): DateRange {
    const { name, turnedTo } = this.period
    return turnedTo ?? timeRanges[name].rangeAt(name === TimeRange.day ? this.today : this.page)
  }

  /** The one that is chosen already stays where the reader has turned to. */
  setSelectedTimeRange(name: TimeRange) {
    if (name !== this.period.name) this.period = { name }
  }

  setDateTimeRange(turnedTo: DateRange) {
    this.period = { ...this.period, turnedTo }
  }

  async edit() {
    this.tag = (await editTag(this, this.tag)) ?? this.tag
  }

  /** Records are written on the timeline. */
  createRecord() {
    return toNamed('/home/big-event', { prevController: this })
  }

  /** What was still being counted for another choice is dropped. */
  private load() {
    const { tag, keywords, dateTimeRange, selectedTimeRange } = this
    const tags = keywords.chosen.length ? keywords.chosen : keywords.all
    const records = this.countedRecords(tags)
    this.drop(this.records)
    this.drop(this.counting)
    this.records = this.own(new QueryRows(records.sort('-date').limit(mostCards)))
    this.counting = this.own(new FollowedRows(() => liveQuery([dbMenstruations], () => this.count(records), (found) => Object.assign(this, found))))
    Object.assign(this.heat, { tag, tags, dateRange: dateTimeRange, dimension: timeRanges[selectedTimeRange].dimension })
    this.heat.updateHeatData()
  }

  private async count(records: ReturnType<TagsController['recordsOf']>) {
    const [amounts, [first]] = await Promise.all([records.amountsIn('amounts', 'date'), this.recordsOf(this.keywords.all).limit(1).ids()])
    return { figures: figuresOf(amounts), noRecords: first === undefined }
  }

  /** Beside the hours of a month stands what today's records say; else those of the days that the heat map shows. */
  private countedRecords(tags: readonly string[]) {
    const { start, end } = this.dateTimeRange
    const times = this.selectedTimeRange === TimeRange.day ? ([dayStart(end), end] as const) : timesOn(dayOf(start), dayOf(end))
    return this.recordsOf(tags).where(({ date }) => date.between(...times))
  }

  private recordsOf(tags: readonly string[]) {
    return MenstruationServices.buildNotesMenstruationsQuery(this.tag, tags, this.currentCalendar)
  }
}
