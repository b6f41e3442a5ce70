import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { isLogin } from '#app/base/login.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { dbSchedules } from '#app/data/events/schedule/db-schedule.ts'
import { compute } from '#app/link/compute/compute.ts'
import { notices } from '#app/link/notices.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { notifications } from '#app/platform/notifications.ts'
import { permissions } from '#app/platform/permissions.ts'
import type { Change } from '#app/store/protocol.ts'
import { getCalendarInfo, renewHolidays } from '../holidays/calendar-info.ts'
import {
  clearAllNotification,
  createChannels,
  EventRinging,
  isAllowed,
  requestPermissionDialog,
  schedulePlan,
} from './notification-helper.ts'
import { RebuildAllNotification, type Planned } from './rebuild-all-notification.ts'
import { see } from './seen-reminders.ts'

/** Changes come in bursts, as when a calendar arrives. */
const burst = 500
const day = 86_400_000

/** Keeps what the phone rings for in step with events, memberships, the user and the phone's permission. */
export async function followReminders() {
  const life = new Lifetime()
  const plan = new ReminderPlan()
  createChannels()
  await notifications.open()
  for (const collection of [dbAppsCalendars, dbCalendarUserIndexs]) life.own(collection.watch(plan.renewSoon))
  life.own(dbCalendarEvents.watch((change) => void askForOwn(change).finally(plan.renewSoon)))
  for (const type of [EventLogin, EventRinging]) life.own(eventBus.on(type, plan.renewSoon))
  life.own(eventBus.on(EventLogout, plan.renewNow))
  life.own(lifecycle.onChange((state) => state === 'resumed' && void welcomeBack(plan)))
  life.own(notifications.onTap((id) => see([id])))
  life.own(clock.every(day, plan.renewSoon))
  plan.renewSoon()
  return life
}

async function welcomeBack(plan: ReminderPlan) {
  see((await notifications.shown()).map(({ id }) => id))
  plan.renewSoon()
}

let hasAsked = false
let hasAskedForOwn = false

/** Whoever sets a reminder wants to hear it: the first one of each run asks, also when he has said no before. */
async function askForOwn({ origin, put }: Change) {
  if (hasAskedForOwn || origin !== 'main' || (await isAllowed())) return
  const events = await dbCalendarEvents.getMany(put)
  const isOwn = events.some((event) => event?.isRuleSetHere && !event.isSync && !event.isDelete && event.isRemind())
  if (hasAskedForOwn || !isOwn) return
  hasAsked = hasAskedForOwn = true
  await requestPermissionDialog({ isForOwn: true })
}

/** What others have written asks, too, if the phone can still be asked: but never over something that the user is doing. */
const mayAsk = async () =>
  !hasAsked && notices().isUserFree() && (await permissions.status('notifications')) === 'denied'

/** One plan at a time; what changes meanwhile is in the next one. */
class ReminderPlan {
  private isWaiting = false
  private last = Promise.resolve()
  private isLearning = false

  renewSoon = () => {
    if (this.isWaiting) return
    this.isWaiting = true
    clock.after(burst, this.renewNow)
  }

  renewNow = () => {
    this.last = this.last.then(() => this.renew())
  }

  private async renew() {
    this.isWaiting = false
    try {
      const isWanted = isLogin() && ((await isAllowed()) || (await mayAsk()))
      const planned = isWanted && (await compute<Planned>(new RebuildAllNotification()))
      // Whoever was planned for may have logged out meanwhile.
      if (!planned || !isLogin()) return await clearAllNotification()
      if (!(await isAllowed())) return await this.askFirst()
      await schedulePlan()
      void this.learnHolidays(planned.missingYears)
    } catch (error) {
      debugLog('The reminders are as they were', { error, tag: 'reminders' })
    }
  }

  /** Nobody waits for the answer, which brings the next plan. */
  private async askFirst() {
    const hasReminders = (await dbSchedules.where().count()) > 0
    await clearAllNotification()
    if (!hasReminders || !(await mayAsk())) return
    hasAsked = true
    void requestPermissionDialog()
  }

  /** Without network that takes its time, and nobody waits for it. */
  private async learnHolidays(years: number[]) {
    if (this.isLearning) return
    this.isLearning = true
    try {
      const found = await Promise.all(years.map((year) => getCalendarInfo({ year })))
      const isNews = await renewHolidays()
      if (isNews || found.some(({ version }) => version > 0)) this.renewSoon()
    } finally {
      this.isLearning = false
    }
  }
}
