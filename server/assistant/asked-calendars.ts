import { calendarIdsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import { familyOf } from './family.ts'
import { isPrivatePlace, type Said } from './mind.ts'

/**
 * Where an answer is looked for: where the user asks, and in the shared calendars of children whom he names; else in all that he has.
 * Behind the calendar of such a child stands its name; behind others, nothing.
 */
export function askedCalendars(author: Author, { question, calendarId }: Pick<Said, 'question' | 'calendarId'>) {
  const asked = calendarIdsOf(author).map((id) => {
    const { child = '' } = familyOf(author.server, id)
    const isOpen = !calendarId || id === calendarId || !isPrivatePlace(author, { calendarId: id })
    return [id, isOpen && child.length > 1 && question.includes(child) ? child : ''] as const
  })
  return new Map(asked.filter(([id, child]) => !calendarId || id === calendarId || child))
}
