import { isLogin } from '#app/base/login.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { openLock } from '#app/features/lock/open-lock.ts'
import { setCalendarSource } from '#app/kit/calendar-source.ts'
import { setComputeWorker } from '#app/link/compute/compute.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { setNotices } from '#app/link/notices.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { openSync } from '#app/link/sync/open-sync.ts'
import { files } from '#app/platform/files.ts'
import { initApps } from '#app/services/apps/catalogue.ts'
import { followDefaultData } from '#app/services/calendars/default-data.ts'
import { requireMainCalendar } from '#app/services/calendars/login-calendars.ts'
import { userCalendars } from '#app/services/calendars/user-calendars.ts'
import { followMessages } from '#app/services/messages/sync-messages.ts'
import { followProfile } from '#app/services/profile/send-profile.ts'
import { JpushService } from '#app/services/push/jpush-service.ts'
import { openRecordServices } from '#app/services/records/open-record-services.ts'
import { followFixedTags } from '#app/services/tags/follow-fixed-tags.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openDatabase } from './open-database.ts'
import { pageNotices } from './notices.ts'
import { followTheme } from './follow-theme.ts'

const startWorker = () => new Worker(new URL('./compute-worker.ts', import.meta.url), { type: 'module' })

/** Whoever isn't logged in has not yet agreed to it. */
function greetServer() {
  if (!isLogin()) return
  void serverContact.request()
  void JpushService.instance.start()
}

/** Threads and calls that would take the processor from the first page: they start when it is there. */
export const stepsAfterwards: (() => unknown)[] = []

/** What must stand before the first page. Each step waits for the one before it; a failure stops the start. */
export const steps: (() => unknown)[] = [
  () => temporalReady,
  () => Promise.all([openDatabase(), files.open()]),
  openMirrors,
  () => setComputeWorker(startWorker),
  openSession,
  followMessages,
  followProfile,
  followTheme,
  openLock,
  () => setCalendarSource(userCalendars),
  requireMainCalendar,
  openRecordServices,
  () => openSync((start) => stepsAfterwards.push(start)),
  followFixedTags,
  initApps,
  followDefaultData,
  () => stepsAfterwards.push(greetServer),
  () => setNotices(pageNotices),
]
