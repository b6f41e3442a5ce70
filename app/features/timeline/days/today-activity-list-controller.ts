import { shallowReactive } from 'vue'
import { millisecondsBetween, now, type Day } from '#app/base/time.ts'
import { AddBigEventRecordLog, EventPinChangeMenstruation } from '#app/data/app-events/record-events.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followPage } from '#app/kit/follow-day.ts'
import { painted } from '#app/kit/frames.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { lifecycle, type LifecycleState } from '#app/platform/lifecycle.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow } from '#app/store/db-cache.ts'
import { DayRecords } from './day-records.ts'
import { isOfDay, pinnedRecords, recordsOfDay } from './record-queries.ts'

/** For so many milliseconds a record is new, and its card is brought into view. */
const newness = 3000

/** Holds the records of the day that is shown and of today, by their dates. */
export class TodayActivityListController extends BaseController {
  /** The day that is still going on: for those who go to bed late it outlasts its date. */
  today = currentDay()
  isGoingHome = false
  /** The button beside the timeline that opens the album. */
  photoGalleryButtonKey?: HTMLElement
  private readonly days = shallowReactive(new Map<Day, DayRecords>())
  private pinned?: DayRecords
  private wasAway = false

  override onInit() {
    this.pinned = this.own(new DayRecords(() => pinnedRecords(this.calendar!)))
    this.own(() => this.keepDays([]))
    this.own(followPage((day) => this.turnTo(day)))
    this.own(lifecycle.onChange((state) => this.followLifecycle(state)))
    this.addEver(() => this.selectedDay, () => this.openDays())
    this.addEver(() => userSettings.endOfDayTime, () => this.readAgain())
    this.eventListen(AddBigEventRecordLog, ({ data }) => this.showNewRecord(data))
    this.eventListen(EventPinChangeMenstruation, () => this.readAgain())
    return this.openDays()
  }

  /** The page chooses the day, and its parts follow. */
  override get selectedDay() {
    return this.prevController?.selectedDay ?? super.selectedDay
  }

  override set selectedDay(day: Day) {
    if (this.prevController) this.prevController.selectedDay = day
    else super.selectedDay = day
  }

  get showAiEcho() {
    return cacheNow<boolean>(CacheAttribute.isShowAiEcho) ?? true
  }

  get cardStyle() {
    return userSettings.homeCardStyle
  }

  get pinnedRecords() {
    return this.pinned?.records ?? []
  }

  /** Cards are shown on the day that is open. */
  get hasCards() {
    const { selectedDay, today, pinnedRecords } = this
    return !!this.getDay(selectedDay)?.records.length || (selectedDay === today && pinnedRecords.length > 0)
  }

  /** Nothing before the day is looked at. */
  getDay(day: Day) {
    return this.days.get(day)
  }

  /** Its records may still be on their way. */
  openDay(day: Day) {
    const known = this.days.get(day)
    if (known) return known
    const records = new DayRecords(() => recordsOfDay(this.calendar!, day))
    this.days.set(day, records)
    return records
  }

  async onToDay() {
    this.isGoingHome = true
    this.selectedDay = this.today
    await painted()
    this.isGoingHome = false
  }

  /** The new day's page comes also under the eyes of the reader. */
  private turnTo(today: Day) {
    if (today === this.today) return
    const wasShown = this.selectedDay === this.today
    this.today = today
    if (wasShown) this.selectedDay = today
    else void this.openDays()
  }

  private followLifecycle(state: LifecycleState) {
    if (state === 'paused') this.wasAway = !WebSocketController.businessInstance.isHeld
    if (state !== 'resumed') return
    if (this.wasAway) this.selectedDay = this.today
    this.wasAway = false
  }

  /** The chosen day comes first; today is always at hand. */
  private async openDays() {
    const day = this.selectedDay
    await this.openDay(day).loaded
    await painted()
    if (this.isClosed || day !== this.selectedDay) return
    this.keepDays([day, this.today])
  }

  private keepDays(kept: Day[]) {
    for (const [day, records] of this.days) {
      if (kept.includes(day)) continue
      records.dispose()
      this.days.delete(day)
    }
    for (const day of kept) this.openDay(day)
  }

  private readAgain() {
    for (const records of [this.pinned!, ...this.days.values()]) records.read()
  }

  private showNewRecord(record: DbMenstruation) {
    const age = millisecondsBetween(record.getCreated(), now())
    if (record.getParentUuid() !== undefined || age > newness) return
    const day = this.getDay(this.selectedDay)
    if (isOfDay(this.calendar!, this.selectedDay, record)) day?.add(record)
    return day?.reveal(record)
  }
}
