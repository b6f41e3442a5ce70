import { randomBelow } from '#app/base/random.ts'
import type { Day } from '#app/base/time.ts'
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
import { monthsOf, type DiaryCard, type DiaryMonth, type Entry } from './diary-months.ts'
import { titles } from './titles.ts'

/** The diary of one topic, month by month. Of its entries only the days are read, and the words of those that are seen first. */
export class DiaryController extends BaseController {
  readonly topic: DbTags
  readonly scroll = new ScrollController()
  /** Stands on today's page until something is written there. */
  readonly prompt = titles[randomBelow(titles.length)]!
  today = currentDay()
  entries: readonly Entry[] = []
  months: readonly DiaryMonth[] = []
  found?: FollowedRows
  private seenFirst: readonly (DbMenstruation | undefined)[] = []

  constructor(topic: DbTags) {
    super()
    this.topic = topic
  }

  override onInit() {
    this.own(followPage((today) => this.show({ today })))
    const follow = () => liveQuery([dbMenstruations, dbTags], () => this.read(), (found) => this.show(found))
    this.found = this.own(new FollowedRows(follow))
  }

  /** Its entry, if that is here already. */
  knownEntry({ localId }: DiaryCard) {
    return this.seenFirst.find((entry) => entry?.localId === localId)
  }

  /** Today's page is opened for writing, the others for reading. */
  async open({ day, localId }: DiaryCard) {
    const record = localId ? await dbMenstruations.get(localId) : undefined
    return showDiary(this, { topic: this.topic, record, day, isReading: day !== this.today })
  }

  write(day = this.today) {
    return showDiary(this, { topic: this.topic, day })
  }

  /** Thousands of days are sorted before somebody looks at them. */
  private show(changes: { today?: Day; entries?: readonly Entry[] }) {
    Object.assign(this, changes)
    this.months = monthsOf(this.entries, this.today)
  }

  private async read() {
    const query = MenstruationServices.buildQuery(this.topic, this.currentCalendar).sort('-date', 'createdAt', 'uuid')
    const entries = await query.pick('localId', 'date')
    const first = monthsOf(entries, this.today).slice(0, 3).flatMap(({ cards }) => cards.slice(0, 3))
    return { entries, seenFirst: await dbMenstruations.getMany(first.flatMap(({ localId }) => localId ?? [])) }
  }
}

/** The one that belongs to the notes home, from its first sight on. */
export const diaryOf = (topic: DbTags, home: BaseController) =>
  home.findController(DiaryController, `diary ${topic.localId}`, () => new DiaryController(topic))
