import { now } from '#app/base/time.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { dbWhereMenstruation, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { isDataHere } from '#app/link/sync/data-state.ts'
import { not } from '#app/store/condition.ts'
import type { Live } from '#app/store/live-query.ts'
import { groupByDay, type FeedDay } from './feed-days.ts'

const toldForms = ['voice_record_video', 'voice_record_image', 'voice_record']

/** The first screen needn't wait for more. */
const [atFirst, atMost] = [20, 100]

/** What the family has said of a child, by days; the latest that was written or changed comes first. */
export class BabyStaticController extends BaseController {
  days: readonly FeedDay[] = []
  readonly reading = new MoreRows(() => this.follow())
  private live?: Live

  override onInit() {
    this.firstSight = this.reading.load()
  }

  /** The child of the calendar, if it has one; nothing may be known of it yet. */
  get babyCard() {
    const { currentCalendar: calendar } = this
    if (calendar.style !== DbAppsCalendarStyle.childrenCalendar) return undefined
    const unknown = { babyName: '宝宝', babySex: '男', babyBirthday: now() } as const
    return calendar.findAttr(AppsCalendarBabyCard) ?? AppsCalendarBabyCard.of(unknown)
  }

  /** Nothing has been said, nor is anything on its way to this phone. */
  get isEmpty() {
    return this.reading.state === 'ended' && !this.days.length && isDataHere()
  }

  /** The rest comes when the reader is near. */
  private async follow() {
    const count = this.live ? atMost : atFirst
    this.drop(this.live)
    let found = 0
    const show = (records: DbMenstruation[]) => {
      found = records.length
      this.days = groupByDay(records)
    }
    this.live = this.own(this.told.limit(count).live(show))
    await this.live.shown
    return found === count && count < atMost
  }

  private get told() {
    return dbWhereMenstruation(this.currentCalendar)
      .where({ isDelete: false }, ({ formName }) => formName.isIn(toldForms))
      .where(({ indexWords }) => not(indexWords.has('<hidden>')))
      .sort('-updatedAt')
  }
}
