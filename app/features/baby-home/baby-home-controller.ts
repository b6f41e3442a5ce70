import type { Day } from '#app/base/time.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followPage } from '#app/kit/follow-day.ts'
import { childFor, getUserSelectChildrenCalendar } from '#app/services/calendars/chosen-child.ts'
import { isOfChild } from '#app/services/calendars/user-calendars.ts'
import { currentDay } from '#app/services/records/day-pages.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { BabyStaticController } from './feed/baby-static-controller.ts'
import { BabyToolbarController } from './quick/baby-toolbar-controller.ts'

/** The home of a child: its opener's, or else the one that the user has chosen last. */
export class BabyHomeController extends BaseController {
  today: Day = currentDay()
  isMenuOpen = false
  isGuideShown = false
  isTyping = false
  /** What the family says of this child. None: there is no child yet. */
  feed?: BabyStaticController
  toolbar?: BabyToolbarController

  override onInit() {
    this.own(followPage((day) => (this.today = day)))
    this.addEver(getUserSelectChildrenCalendar, (child) => this.feed || this.show(child))
    this.addEver(() => this.isMenuOpen, (isOpen) => isOpen && this.endGuide())
    this.show(childFor(this.current!))
    this.firstSight = this.feed?.firstSight
  }

  override turnToCalendar(member: Member) {
    if (!isOfChild(member)) return false
    this.show(member)
    return true
  }

  endGuide() {
    this.isGuideShown = false
  }

  /** Whatever belongs to the child before ends with it. */
  private show(child?: Member) {
    if (!child || child === this.feed?.current) return
    for (const part of [this.feed, this.toolbar]) if (part) this.disposeViewController(part)
    Object.assign(this, { current: child, isTyping: false })
    this.feed = this.findController(BabyStaticController)
    this.toolbar = this.findController(BabyToolbarController)
    this.beginGuide()
  }

  /** Once for each user. */
  private beginGuide() {
    if (cacheNow(CacheAttribute.babyHomeGuide) === true) return
    this.isGuideShown = true
    void cacheSet(CacheAttribute.babyHomeGuide, true)
  }
}
