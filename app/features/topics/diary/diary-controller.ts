import { randomBelow } from '#app/base/random.ts'
import type { Day, WallTime } from '#app/base/time.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { dbTags, type DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followPage } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { showDiary } from '#app/features/diary/index.ts'
import { monthsOf } from './diary-months.ts'
import { titles } from './titles.ts'

/** The diary of one topic, month by month. Of all its entries only the days are read at first. */
export class DiaryController extends BaseController {
  readonly topic: DbTags
  readonly scroll = new ScrollController()
  /** Stands on today's page until something is written there. */
  readonly prompt = titles[randomBelow(titles.length)]!
  today = currentDay()
  entries: readonly { localId: number; date?: WallTime }[] = []
  found?: FollowedRows

  constructor(topic: DbTags) {
    super()
    this.topic = topic
  }

  override onInit() {
    this.own(followPage((day) => (this.today = day)))
    const entries = () => MenstruationServices.buildQuery(this.topic, this.currentCalendar).sort('-date', 'createdAt', 'uuid').pick('localId', 'date')
    const follow = () => liveQuery([dbMenstruations, dbTags], entries, (found) => (this.entries = found))
    this.found = this.own(new FollowedRows(follow))
  }

  get months() {
    return monthsOf(this.entries, this.today)
  }

  /** Today's page is opened for writing, the others for reading. */
  open(day: Day, record?: DbMenstruation) {
    return showDiary(this, { topic: this.topic, record, day, isReading: day !== this.today })
  }

  write(day = this.today) {
    return showDiary(this, { topic: this.topic, day })
  }
}
