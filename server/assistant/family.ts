import type { Server } from '../server.ts'
import { fromStored } from '../sync/rows.ts'
import type { Family } from './reading/people.ts'
import { attributesOf } from './record-text.ts'

/** The children for whom the members of a calendar keep one, too. */
export function familyOf({ database: { sql } }: Server, calendarId: number): Family {
  const calendars = sql.all`SELECT DISTINCT rows.* FROM members JOIN members AS theirs USING (user_id)
    JOIN rows ON rows.id = theirs.calendar_id
    WHERE members.calendar_id = ${calendarId} AND content ->> 'style' = 'childrenCalendar' AND NOT content ->> 'is_delete'`
  const children = calendars.map(fromStored).map(({ id, version }) => {
    const { baby_name: name } = Object(attributesOf(version).AppsCalendarBabyCard)
    return { id, name: String(name ?? '').replaceAll(/[^\p{L}]/gu, '') }
  })
  const names = children.map(({ name }) => name).filter((name) => name.length > 1)
  return { children: names, child: children.find(({ id }) => id === calendarId)?.name }
}

/** Stands before what is a child's: 38度 may be its mother's. The name has letters alone, and so can't end the quotes. */
export const ofChild = (child = '') => child && `孩子「${child.slice(0, 10)}」的`
