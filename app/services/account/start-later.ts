/*
 * Registers a check that holds until nothing is unsent, looking again after 200 ms.
 */
import { clock } from '#app/base/clock.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { hasUnsent } from '#app/link/sync/due-rows.ts'
import { finishBeforeLogout, patience } from './before-logout.ts'

export const start = () => finishBeforeLogout(areChangesSent)

/** They go by themselves, if there is a network. */
async function areChangesSent() {
  // The race in isAllTold doesn't stop this loop, so it needs its own end.
  const end = clock.now() + patience
  while (await hasUnsent()) {
    if (!UserSession.instance.networkStatus || clock.now() > end) return false
    await clock.sleep(200)
  }
  return true
}
