import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { leaveClosed } from './close-account.ts'

/** A later start may manage what this one can't. */
export function start() {
  eventBus.on(EventLogout, leave)
  return leave()
}

const leave = () => leaveClosed().catch((error) => debugLog('A closed account is not gone yet', { error, tag: 'account' }))
