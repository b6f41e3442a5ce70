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
// Their rows are read with the others, before the pages that look for them are loaded.
import '#app/data/cycle/db-menstruation-calendar.ts'
import '#app/store/db-drafts.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { drawArrow } from './draw-arrow.ts'
import { followTheme } from './follow-theme.ts'
import { followToday } from './follow-today.ts'
import { mendFonts } from './mend-fonts.ts'
import { pageNotices } from './notices.ts'
import { openDatabase } from './open-database.ts'

type Begin = () => unknown

/** What services and features begin by themselves before the first page; the database and the session are open. */
const beginnings = import.meta.glob<Begin>(['../services/*/start.ts', '../features/*/start.ts'], {
  eager: true,
  import: 'start',
})

const startWorker = () => new Worker(new URL('./compute-worker.ts', import.meta.url), { type: 'module' })

/** Whoever isn't logged in has not yet agreed to it. */
const greetServer = () => isLogin() && serverContact.request()

/** What would take the network and the processor from the first page is loaded when that is there. */
const beginLater = () => import('./begin-later.ts').then(({ beginLater }) => beginLater())

export const stepsAfterwards: Begin[] = []

/** What all else stands on. Each step waits for the one before it; a failure stops the start. */
export const steps: Begin[] = [
  () => temporalReady,
  () => Promise.all([openDatabase((run) => stepsAfterwards.push(run)), files.open()]),
  openMirrors,
  () => setComputeWorker(startWorker),
  openSession,
  followTheme,
  followToday,
  mendFonts,
  openLock,
  () => setCalendarSource(userCalendars),
  () => Promise.all(Object.values(beginnings).map((begin) => begin())),
  requireMainCalendar,
  openRecordServices,
  () => openSync((start) => stepsAfterwards.push(start)),
  () => stepsAfterwards.push(greetServer, drawArrow, beginLater),
  () => setNotices(pageNotices),
]
