/*
 * Login and changes to the calendar index fill the calendars from the stored catalogue, while the
 * first connected socket triggers a download and fills them from its result. The returned Lifetime
 * owns all three subscriptions.
 */
import { eventBus } from '#app/base/events.ts'
import { Lifetime } from '#app/base/lifetime.ts'
import { dbCalendarUserIndexs } from '#app/data/calendar/db-calendar-user-index.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { getUserRoles } from '../calendars/user-calendars.ts'
import { downloadAllFixedTags, putFixedTags, storedFixedTags } from './fixed-catalogue.ts'

/** Gives all of the user's calendars the themes that the server has for everybody, and looks once for newer ones. */
export function followFixedTags() {
  const life = new Lifetime()
  let isUpToDate = false

  async function fillCalendars(catalogue = storedFixedTags()) {
    // The same promise is awaited for each calendar, so one call reads the catalogue once.
    // Calendars are filled one after the other.
    for (const { calendar } of getUserRoles()) await putFixedTags(calendar, await catalogue)
  }

  async function update({ status }: WebSocketStatusChange) {
    if (isUpToDate || status !== QNWebSocketStatus.connected) return
    // Set before the download is awaited, so that a reconnect in the meantime doesn't start a
    // second round.
    isUpToDate = true
    await fillCalendars(downloadAllFixedTags())
  }

  life.own(eventBus.on(EventLogin, () => fillCalendars()))
  life.own(eventBus.on(WebSocketStatusChange, update))
  life.own(dbCalendarUserIndexs.watch(() => fillCalendars()))
  return life
}
