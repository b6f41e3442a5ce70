/*
 * Makes a user's first calendar with its membership, and gathers all calendars of a user for the
 * log-in, with the undeletable one set apart.
 */
import type { Server } from '../server.ts'
import { type Row, rowWithId, toWire } from '../sync/rows.ts'
import { saveNew } from '../sync/save-row.ts'
import { newMembership, newPrivateCalendar } from './new-rows.ts'

/** Every user has one calendar that can't go: without it the app logs out. */
export function makePrivateCalendar(server: Server, userId: number) {
  // The calendar goes first, because the membership needs its uuid and id. There is no calendar id
  // yet to pass here, so it is 0.
  const calendar = saveNew(server, 'DbAppsCalendar', newPrivateCalendar(server, userId), 0)
  saveNew(server, 'DbCalendarUserIndex', newMembership(server, userId, calendar.uuid, false), calendar.id)
}

/** As a log-in brings them: memberships, each with its calendar inside. */
export function calendarsOf(server: Server, userId: number) {
  // Members without a row are left out, as there would be no membership to send.
  const members = server.database.sql.all`SELECT calendar_id, row_id FROM members
    WHERE user_id = ${userId} AND row_id IS NOT NULL ORDER BY calendar_id`
  const entries = members
    .map(({ calendar_id, row_id }) => ({
      calendar: rowWithId(server, Number(calendar_id))!,
      membership: rowWithId(server, Number(row_id))!,
    }))
    .filter(({ calendar }) => !calendar.version.is_delete)
  // Stays undefined if none fits; then all entries land in `calendars`.
  const own = entries.find(({ calendar }) => isMain(calendar, userId))
  return {
    default_calendar: own && withCalendar(own),
    calendars: entries.filter((entry) => entry !== own).map(withCalendar),
  }
}

/**
 * The owner is checked too, so another user's private calendar never becomes the default.
 */
const isMain = ({ version }: Row, userId: number) =>
  version.user_id === userId && version.style === 'privateCalendar' && version.is_can_delete === false

/**
 * The membership's fields lie outside, the calendar under its own key.
 */
const withCalendar = ({ calendar, membership }: { calendar: Row; membership: Row }) => ({
  ...toWire(membership),
  calendar: toWire(calendar),
})
