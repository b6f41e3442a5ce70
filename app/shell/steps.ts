import { temporalReady } from '#app/base/temporal.ts'
import { openMirrors as openRecordMirrors } from '#app/data/user/mirror.ts'
import { setCalendarSource } from '#app/kit/calendar-source.ts'
import { setComputeWorker } from '#app/link/compute/compute.ts'
import { setNotices } from '#app/link/notices.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { openSync } from '#app/link/sync/open-sync.ts'
import { initApps } from '#app/services/apps/catalogue.ts'
import { requireMainCalendar } from '#app/services/calendars/login-calendars.ts'
import { userCalendars } from '#app/services/calendars/user-calendars.ts'
import { openRecordServices } from '#app/services/records/open-record-services.ts'
import { followFixedTags } from '#app/services/tags/follow-fixed-tags.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openDatabase } from './open-database.ts'
import { pageNotices } from './notices.ts'
import { followTheme } from './follow-theme.ts'

const startWorker = () => new Worker(new URL('./compute-worker.ts', import.meta.url), { type: 'module' })

/** What must stand before the first page. Each step waits for the one before it; a failure stops the start. */
export const steps: (() => unknown)[] = [
  () => temporalReady,
  openDatabase,
  openMirrors,
  openRecordMirrors,
  () => setNotices(pageNotices),
  () => setComputeWorker(startWorker),
  openSession,
  followTheme,
  () => setCalendarSource(userCalendars),
  requireMainCalendar,
  openRecordServices,
  openSync,
  followFixedTags,
  initApps,
]
