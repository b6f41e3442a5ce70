import { calendarsOfUser } from '../limits.ts'
import type { Server } from '../server.ts'
import { fromStored, rowWithId } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import type { Family } from './reading/people.ts'
import { attributesOf } from './record-text.ts'

/** The children for whom the members of a calendar keep one, too. */
export function familyOf(server: Server, calendarId: number): Family {
  const calendars = server.database.sql.all`SELECT DISTINCT rows.* FROM members JOIN members AS theirs USING (user_id)
    JOIN rows ON rows.id = theirs.calendar_id
    WHERE members.calendar_id = ${calendarId} AND content ->> 'style' = 'childrenCalendar' AND NOT content ->> 'is_delete'
    LIMIT ${calendarsOfUser}`
  const children = calendars.map((calendar) => nameIn(fromStored(calendar).version)).filter((name) => name.length > 1)
  return { children, child: childOf(server, calendarId) }
}

/** Whose calendar it is, if it is a child's. */
export function childOf(server: Server, calendarId: number) {
  const { version } = rowWithId(server, calendarId) ?? {}
  return version?.style === 'childrenCalendar' && !version.is_delete ? nameIn(version) : undefined
}

function nameIn(calendar: Version) {
  const { baby_name: name } = Object(attributesOf(calendar).AppsCalendarBabyCard)
  return String(name ?? '').replaceAll(/[^\p{L}]/gu, '')
}

/** Stands before what is a child's: 38度 may be its mother's. The name has letters alone, and so can't end the quotes. */
export const ofChild = (child = '') => child && `孩子「${child.slice(0, 10)}」的`
