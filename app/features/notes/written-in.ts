import { documentIn, type Operation } from '#app/data/document/document.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

/** What is no document is shown as it stands, so that nobody writes over it unseen. */
export const writtenIn = ({ remark }: DbCalendarEvent): Operation[] => documentIn(remark) ?? [{ insert: `${remark}\n` }]

/** Its title, or else its first words: an empty row says nothing. */
export function nameOf(note: DbCalendarEvent) {
  const texts = writtenIn(note).map(({ insert }) => (typeof insert === 'string' ? insert : '\n'))
  return note.title?.trim() || texts.join('').trim().split('\n')[0] || '无标题'
}
