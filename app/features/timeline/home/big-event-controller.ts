/*
 * Keeps the chosen day of the first page and works out from it what is shown around the timeline.
 * It starts on the current day and then looks up the timeline controller, whose `today` and open
 * days the getters use. Whether hints are shown is read from the cache, and the zen mode from the
 * user's settings.
 */
import { showOperationsView } from '#app/features/community/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { TodayActivityListController } from '../days/today-activity-list-controller.ts'

/** The first page of the app: it knows the chosen day, and the timeline shows it. */
export class BigEventController extends BaseController {
  timeline?: TodayActivityListController
  isCalendarOpen = false
  isInputFocused = false

  override onInit() {
    if (!this.current) return
    this.selectedDay = currentDay()
    this.timeline = this.findController(TodayActivityListController)
  }

  get isToday() {
    return this.selectedDay === this.timeline?.today
  }

  /** It makes way for who writes or reads on. */
  get isWayHomeShown() {
    // A day that isn't open yet has no scroll state, which counts as not reading on.
    const isReadingOn = !this.isCalendarOpen && this.timeline!.getDay(this.selectedDay)?.scroll.isReadingOn
    return !this.isToday && !this.isInputFocused && !isReadingOn
  }

  get showTaskTips() {
    return cacheNow<boolean>(CacheAttribute.isShowTaskTips) ?? true
  }

  get isZenMode() {
    return userSettings.isZenMode
  }

  leaveZenMode() {
    userSettings.isZenMode = false
  }

  onTaskTipsTap() {
    // A missing value counts as true, so the first tap stores false; the operations view opens on
    // every tap.
    if (this.showTaskTips) void cacheSet(CacheAttribute.isShowTaskTips, false)
    void showOperationsView(this)
  }
}
