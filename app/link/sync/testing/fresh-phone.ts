/*
 * Starts the app's store, session and sync without pages, then measures how a login fills the
 * database. The calls build on each other: open prepares everything and requests the SMS, fetchAll
 * logs in and waits for the records, and writeBare reads those stored rows and has a second worker
 * write them again for comparison.
 */
import { temporalReady } from '#app/base/temporal.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { openSession } from '#app/link/session/open-session.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { openSync } from '#app/link/sync/open-sync.ts'
import { connection } from '#app/store/connection.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openStore } from '#app/store/open.ts'
import { startedWorker } from '#app/store/started-worker.ts'

/** The app without pages, as a new phone starts it. */
export async function open(phone: string) {
  await temporalReady
  const worker = new Worker(new URL('./database-worker.ts', import.meta.url), { type: 'module' })
  await openStore(startedWorker(worker), { onElsewhere() {}, onNews() {} })
  await openMirrors()
  await openSession()
  openSync()
  await UserProvider.instance.sendPhoneSms(phone)
}

/** Logs in and answers how many milliseconds it takes until all records are here, and the longest frame of them. */
export async function fetchAll(phone: string, code: string, count: number) {
  const reply = await UserProvider.instance.loginForPhone(phone, code)
  const { session_id } = (await reply.responseMessage()) as { session_id: string }
  // The login request is already answered here, so the time covers the session login and the
  // arrival of the records.
  const start = performance.now()
  await UserSession.instance.login(session_id, await reply.shouldBind(DbUser, 'app_user_info'))
  // Frames are watched only once the session login has resolved, so a long frame during it shows
  // in the time but not in longestFrame.
  const longestFrame = await watchFrames(async () => {
    // The count is polled with pauses of 250 ms, so the measured time can run over by about one
    // pause.
    while ((await dbMenstruations.where().count()) < count) await new Promise((done) => setTimeout(done, 250))
  })
  return { time: performance.now() - start, longestFrame }
}

/** Milliseconds for writing the same rows with nothing but statements. */
export async function writeBare() {
  const rows = await connection().read(dbMenstruations.where().data, { rows: true })
  const worker = new Worker(new URL('./bare-worker.ts', import.meta.url), { type: 'module' })
  worker.postMessage(rows)
  // Setting the handler after posting loses no answer: nothing is awaited in between, and messages
  // arrive in a later task.
  return new Promise<number>((done) => (worker.onmessage = ({ data }) => done(data)))
}

async function watchFrames(work: () => Promise<void>) {
  let longest = 0
  let last = performance.now()
  // Each callback stores the id of the next request, so the cancel below hits the one still
  // pending. Frames at 16, 32 and 132 ms give gaps of 16 and 100 after the start, and so a result
  // of 100.
  let frame = requestAnimationFrame(function next(now) {
    longest = Math.max(longest, now - last)
    last = now
    frame = requestAnimationFrame(next)
  })
  await work()
  cancelAnimationFrame(frame)
  return longest
}
