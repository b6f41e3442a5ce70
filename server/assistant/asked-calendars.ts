import { calendarIdsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import { childOf } from './family.ts'
import { isPrivatePlace, type Said } from './mind.ts'

export interface AskedCalendar {
  id: number
  /** Whose it is; '' if it is no child's. */
  child: string
  isNamed: boolean
}

/**
 * Where an answer is looked for: where the user asks, and in the shared calendars of children whom he names; else in all that he has.
 * With the names of these children, also of those whose calendars are private.
 */
export function askedCalendars(author: Author, { question, calendarId }: Pick<Said, 'question' | 'calendarId'>) {
  const own = calendarIdsOf(author).map((id): AskedCalendar => {
    const child = childOf(author.server, id) ?? ''
    return { id, child, isNamed: child.length > 1 && question.includes(child) }
  })
  const isAbout = ({ id, isNamed }: AskedCalendar) => isNamed && !isPrivatePlace(author, { calendarId: id })
  return {
    calendars: own.filter((calendar) => !calendarId || calendar.id === calendarId || isAbout(calendar)),
    names: own.filter(({ isNamed }) => isNamed).map(({ child }) => child),
  }
}
