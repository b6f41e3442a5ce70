import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { chooseCalendar } from '#app/kit/choose-calendar.ts'
import { BaseController } from '#app/kit/controller.ts'
import { toNamed, type RouteName } from '#app/kit/navigation/routes.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { daysSince, untilNextDay } from './days-since.ts'

/** What is the user's own to decide. */
export class ProfileController extends BaseController {
  /** Since he joined, counted from that hour. */
  daysTogether = 0
  private cancelNextDay: Cancel = () => {}

  override onInit() {
    this.addEver(() => this.user?.createdAt, () => this.countDays())
    this.own(lifecycle.onChange((state) => state === 'resumed' && this.countDays()))
    this.own(() => this.cancelNextDay())
    this.countDays()
  }

  get user() {
    return UserSession.instance.userInfo
  }

  /** What is said before and after the name. */
  get greeting() {
    const isNew = this.user?.createdAt !== undefined && this.daysTogether === 0
    return isNew ? { before: '欢迎加入，', after: '开始记录美好时光吧！' } : { before: 'hi，', after: '今天叶叶陪伴的' }
  }

  async scan() {
    const joined = await toNamed('/scanner')
    if (joined) chooseCalendar(joined, this)
  }

  /** None of the pages takes an argument of its own. */
  open(name: RouteName) {
    return toNamed(name as '/home/menstruation', { prevController: this })
  }

  /** What holds for the user himself has nothing to do with the calendar from which he came here. */
  openOwn(name: RouteName) {
    return toNamed(name as '/home/menstruation', { arguments: {} })
  }

  private countDays() {
    const joinedAt = this.user?.createdAt
    this.daysTogether = joinedAt ? daysSince(joinedAt) : 0
    this.cancelNextDay()
    if (joinedAt) this.cancelNextDay = clock.after(untilNextDay(joinedAt) + 1000, () => this.countDays())
  }
}
