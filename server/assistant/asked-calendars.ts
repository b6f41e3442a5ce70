import { calendarIdsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import { childOf } from './family.ts'
import { isPrivatePlace, type Said } from './mind.ts'
import { isAboutChild } from './reading/people.ts'

export interface AskedCalendar {
  id: number
  /** Whose it is; '' if it is no child's. */
  child: string
  isNamed: boolean
}

/**
 * Where an answer is looked for: where the user asks, and in the shared calendars of children of whom he speaks; else in all that he has.
 * With the names that he says, also of children whose calendars are private.
 */
export function askedCalendars(author: Author, { question, calendarId }: Pick<Said, 'question' | 'calendarId'>) {
  const own = calendarIdsOf(author).map((id): AskedCalendar => {
    const child = childOf(author.server, id) ?? ''
    return { id, child, isNamed: child.length > 1 && question.includes(child) }
  })
  const names = own.filter(({ isNamed }) => isNamed).map(({ child }) => child)
  // 宝宝 may be any of them; in a child's own calendar it is that child.
  const isAboutAny = !names.length && isAboutChild(question) && !own.some(({ id, child }) => id === calendarId && child)
  const isAbout = ({ id, child, isNamed }: AskedCalendar) =>
    (isNamed || (isAboutAny && child)) && !isPrivatePlace(author, { calendarId: id })
  return { calendars: own.filter((calendar) => !calendarId || calendar.id === calendarId || isAbout(calendar)), names }
}
