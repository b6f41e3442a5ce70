import { calendarIdsOf } from '../calendars/members.ts'
import type { Author } from '../server.ts'
import { familyOf } from './family.ts'
import { isPrivatePlace, type Said } from './mind.ts'

/** Where an answer is looked for: where the user asks, and in the shared calendars of children whom he names; else in all that he has. */
export function askedCalendars(author: Author, { question, calendarId }: Pick<Said, 'question' | 'calendarId'>) {
  const own = calendarIdsOf(author)
  if (!calendarId) return own
  const isAbout = (id: number) => {
    const { child } = familyOf(author.server, id)
    return !!child && question.includes(child) && !isPrivatePlace(author, { calendarId: id })
  }
  return own.filter((id) => id === calendarId || isAbout(id))
}
