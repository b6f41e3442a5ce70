import { OnceRun } from '#app/base/debounce.ts'
import { eventBus } from '#app/base/events.ts'
import { Lifetime } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'
import { DbAppsCalendar, dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventTaskSyncState } from '#app/data/app-events/event-task-sync-state.ts'
import { compute } from '#app/link/compute/compute.ts'

/** Sees to what calendars must hold from the beginning; so far that is nothing. */
class CheckDefaultData extends BaseThreadStaticMethod {
  static override readonly typeName = 'CheckDefaultData'
  override isInitDatabase = true

  override async run() {
    return true
  }
}
registerType(CheckDefaultData)

export async function checkDefaultData() {
  try {
    await compute(new CheckDefaultData())
  } catch (error) {
    debugLog('The default data could not be checked', { error, tag: 'calendars' })
  }
}

/** Changes of calendars come in bursts: one check answers all of the next ten seconds. */
export function followDefaultData() {
  const life = new Lifetime()
  const check = new OnceRun()
  const checkSoon = () => check.run(checkDefaultData, { blockDuration: 10_000 })
  life.own(dbAppsCalendars.watch(checkSoon))
  life.own(eventBus.on(EventTaskSyncState, ({ data }) => data instanceof DbAppsCalendar && checkSoon()))
  life.own(eventBus.on(EventLogin, checkDefaultData))
  return life
}
