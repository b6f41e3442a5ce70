/*
 * Keeps the state of a topic's gallery and turns it into queries on the stored records. The
 * calendar asks for the first record of each day through a live query, while the list is made when
 * first shown and made anew when the chosen keywords change. Both start from the same query of
 * calendar, topic and keywords; the total count leaves the keywords out.
 */
import { dayEnd, dayOf, dayStart, isSameMonth, monthEnd, monthStart, today, type Day } from '#app/base/time.ts'
import type { EnumOf } from '#app/base/enums.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { showPhotoGalleryForDbMenstruation } from '#app/features/viewer/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { KeywordChoice } from '#app/kit/controls/keyword-choice.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { inFront } from '#app/kit/navigation/in-front.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { PhotoRecordList } from '#app/services/records/photo-records.ts'
import { buildPageGalleryQuery } from '#app/services/records/queries.ts'
import { liveQuery } from '#app/store/live-query.ts'

export const GalleryViewMode = { calendar: 'calendar', list: 'list' } as const
export type GalleryViewMode = EnumOf<typeof GalleryViewMode>

/** The photos and films of a topic, by day in a calendar or all in one list. */
export class GalleryController extends BaseController {
  readonly topicTag: DbTags
  readonly scroll = new ScrollController()
  /**
   * Given as a function because fields are set up before the constructor's body assigns the topic.
   */
  readonly keywords = new KeywordChoice(() => this.topicTag)
  viewMode: GalleryViewMode = GalleryViewMode.calendar
  today = today()
  /** Of the whole topic, whatever is chosen. */
  galleryCount = 0
  /** The newest first. */
  galleryList?: QueryRows<DbMenstruation>
  /**
   * Empty while the month of today is on show, so that the page moves on with the day: left open
   * on 31 May, it focuses June after midnight. A month turned to by hand stays.
   */
  private turnedTo?: Day

  constructor(topicTag: DbTags) {
    super()
    this.topicTag = topicTag
  }

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.own(liveQuery([dbMenstruations], () => this.count(), (count) => (this.galleryCount = count)))
    // Joined into one string, the choice is compared by its words and not by the identity of the
    // array. Without a list there is nothing to reload: the first switch reads the choice of that
    // time.
    this.addEver(() => this.keywords.chosen.join('\n'), () => this.galleryList && this.loadList())
  }

  get focusedMonth(): Day {
    return this.turnedTo ?? monthStart(this.today)
  }

  onCalendarPageChanged(month: Day) {
    this.turnedTo = isSameMonth(month, this.today) ? undefined : month
  }

  switchViewMode(mode: GalleryViewMode) {
    this.viewMode = mode
    // A list once made is kept, so going to the calendar and back doesn't load it again.
    if (!this.galleryList) this.loadList()
  }

  /** Shows the first record of each day of the month that has some, from now on. */
  followMonth(month: Day, show: (records: ReadonlyMap<Day, DbMenstruation>) => void) {
    // The month must be given as its first day, since the range starts at the very day passed in.
    const records = this.getGalleryQuery().where(({ date }) => date.between(dayStart(month), dayEnd(monthEnd(month))))
    const dates = records.sort('date', 'uuid')
    const find = async () => {
      const found = await dates.pick('localId', 'date')
      // The later entry wins in a Map, so reversing the ascending rows leaves the earliest of each
      // day: of 08:00 and 09:00 on 2 May, 08:00 is set last and stays.
      const firsts = [...new Map(found.toReversed().map(({ localId, date }) => [dayOf(date!), localId]))]
      const read = await dbMenstruations.getMany(firsts.map(([, localId]) => localId))
      // A day whose record can't be read any more is left out rather than shown empty.
      return new Map(firsts.flatMap(([day], index) => (read[index] ? [[day, read[index]]] : [])))
    }
    // The caller has to stop this query, as the controller doesn't own it.
    return liveQuery([dbMenstruations], find, show)
  }

  /** The viewer goes on from there to all others, older and newer. */
  open(record: DbMenstruation, thumbnail: Element) {
    const list = new PhotoRecordList(this.getGalleryQuery(), [record])
    const [first] = record.voiceRecordContext.images
    // Only the record's first image is tied to the thumbnail; for any other there is none.
    const thumbnailOf = (photo: string) => (photo === first ? thumbnail : undefined)
    return showPhotoGalleryForDbMenstruation([record], 0, (_, way) => list.load(way), this, { thumbnailOf })
  }

  editTopic() {
    return toNamed('/home/dusk-leaf-notes/topic-create', { prevController: this, argv: { tag: this.topicTag } })
  }

  private async count() {
    // The query is built after this wait, so it takes the calendar and topic as they are by then.
    await inFront(this)
    return buildPageGalleryQuery(this.currentCalendar, this.topicTag).count()
  }

  private getGalleryQuery() {
    return buildPageGalleryQuery(this.currentCalendar, this.topicTag, this.keywords.chosen)
  }

  /** What was still on its way for another choice is dropped. */
  private loadList() {
    this.drop(this.galleryList)
    // The uuid settles the order of records with the same date; without it, pages could repeat or
    // miss some of them.
    this.galleryList = this.own(new QueryRows(this.getGalleryQuery().sort('-date', '-uuid')))
  }
}
