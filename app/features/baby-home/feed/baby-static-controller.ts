import { now } from '#app/base/time.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { dbWhereMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { not } from '#app/store/condition.ts'
import { groupByDay, type FeedDay } from './feed-days.ts'

const toldForms = ['voice_record_video', 'voice_record_image', 'voice_record']

/** What the family has said of a child, by days; the latest that was written or changed comes first. */
export class BabyStaticController extends BaseController {
  days: readonly FeedDay[] = []
  reading!: FollowedRows

  override onInit() {
    const records = dbWhereMenstruation(this.currentCalendar)
      .where({ isDelete: false }, ({ formName }) => formName.isIn(toldForms))
      .where(({ indexWords }) => not(indexWords.has('<hidden>')))
      .sort('-updatedAt')
      .limit(100)
    this.reading = this.own(new FollowedRows(() => records.live((found) => (this.days = groupByDay(found)))))
  }

  /** The child of the calendar, if it has one; nothing may be known of it yet. */
  get babyCard() {
    const { currentCalendar: calendar } = this
    if (calendar.style !== DbAppsCalendarStyle.childrenCalendar) return undefined
    const unknown = { babyName: '宝宝', babySex: '男', babyBirthday: now() } as const
    return calendar.findAttr(AppsCalendarBabyCard) ?? AppsCalendarBabyCard.of(unknown)
  }

  get isEmpty() {
    return this.reading.state === 'ended' && !this.days.length
  }
}
