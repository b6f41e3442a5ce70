import type { Cancel } from '#app/base/lifetime.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { HeatController } from '#app/features/charts/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { groupByDate, type EventDateGroup } from '#app/services/records/date-groups.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { liveQuery } from '#app/store/live-query.ts'

export interface Wanted {
  /** Shows how often the tag was used, if there is one. */
  isHeat: boolean
  name: string
  /** Keywords, each of which is enough for a record. */
  keys: readonly string[]
  pageTag?: DbTags
}

/** So many cards fill a sheet. */
const screenful = 15

/** Weighs the records that the list shows. */
class TaggedHeatController extends HeatController {
  protected override get records() {
    return MenstruationServices.buildTaggedQuery(this.tag, this.tags, this.currentCalendar)
  }
}

/** Everything that was recorded under a tag, or with a word that may be one. */
export class EventStatisticsController extends BaseController<Wanted> {
  dateGroups: readonly EventDateGroup[] = []
  heatController?: HeatController
  later!: MoreRows
  private count = 0
  private cancel: Cancel = () => {}

  override onInit() {
    this.own(() => this.cancel())
    this.addEver(() => this.tag, () => this.load())
    return this.load()
  }

  /** One that is only named may still be on its way to this phone. */
  get tag() {
    const { pageTag, name } = this.argv
    return pageTag ?? TagServices.getCalendarInstance({ prev: this }).getTag(name)
  }

  /** Weighing takes longer than reading, so the first cards come before it. */
  private async load() {
    const { tag, argv: wanted } = this
    if (wanted.isHeat && tag) this.heatController = this.findController(TaggedHeatController)
    this.count = 0
    this.later = new MoreRows(() => this.loadMore())
    await this.later.load()
    if (!this.heatController) return
    Object.assign(this.heatController, { tag, tags: wanted.keys, isAllTime: true })
    this.heatController.updateHeatData()
  }

  private async loadMore() {
    this.count += screenful
    this.cancel()
    const live = liveQuery([dbMenstruations], () => this.read(), ({ groups, hasMore }) => {
      this.dateGroups = groups
      if (!hasMore) this.count = Infinity
    })
    this.cancel = live
    await live.shown
    return this.count < Infinity
  }

  /** Of the thousand newest records, those that the reader has come to. */
  private async read() {
    const { tag, argv: wanted, currentCalendar } = this
    if (!tag && !wanted.keys.length) return { groups: [], hasMore: false }
    const records = MenstruationServices.buildTaggedQuery(tag, wanted.keys, currentCalendar)
    const newest = await records.sort('-createdAt').limit(1000).pick('localId', 'date')
    const inOrder = groupByDate(newest).flatMap(({ records }) => records)
    const shown = await dbMenstruations.getMany(inOrder.slice(0, this.count).map(({ localId }) => localId))
    return { groups: groupByDate(shown.filter((record) => record !== undefined)), hasMore: inOrder.length > this.count }
  }
}
