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
import { requireMainCalendar } from '#app/services/calendars/login-calendars.ts'
import { userCalendars } from '#app/services/calendars/user-calendars.ts'
import { openRecordServices } from '#app/services/records/open-record-services.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { followTheme } from './follow-theme.ts'
import { pageNotices } from './notices.ts'
import { openDatabase } from './open-database.ts'

/** What a service or a feature begins by itself; nothing else may wait for it. */
interface Beginning {
  /** Before the first page; the database and the session are open. */
  start?(): unknown
  /** When the first page is there: threads and calls that would take the processor from it. */
  startLater?(): unknown
}

const beginnings = Object.values(
  import.meta.glob<Beginning>(['../services/*/start.ts', '../features/*/start.ts'], { eager: true }),
)

const startWorker = () => new Worker(new URL('./compute-worker.ts', import.meta.url), { type: 'module' })

/** Whoever isn't logged in has not yet agreed to it. */
const greetServer = () => isLogin() && serverContact.request()

export const stepsAfterwards: (() => unknown)[] = []

/** What all else stands on. Each step waits for the one before it; a failure stops the start. */
export const steps: (() => unknown)[] = [
  () => temporalReady,
  () => Promise.all([openDatabase(), files.open()]),
  openMirrors,
  () => setComputeWorker(startWorker),
  openSession,
  followTheme,
  openLock,
  () => setCalendarSource(userCalendars),
  () => Promise.all(beginnings.map(({ start }) => start?.())),
  requireMainCalendar,
  openRecordServices,
  () => openSync((start) => stepsAfterwards.push(start)),
  () => stepsAfterwards.push(greetServer, ...beginnings.map(({ startLater }) => () => startLater?.())),
  () => setNotices(pageNotices),
]
