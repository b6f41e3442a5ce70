/*
 * Turns left-over diary drafts into stored entries without showing a page. For each draft it makes
 * an EntryController, which takes up the draft, and closes it at once, which queues its last save.
 */
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { tags } from '#app/data/tag/db-tags.ts'
import { make } from '#app/kit/controller.ts'
import { getnUserIndex } from '#app/services/calendars/user-calendars.ts'
import { draftsNamed } from '#app/store/db-drafts.ts'
import { EntryController } from './entry-controller.ts'
import { settled } from './in-turn.ts'

/** Stores what was being written when the app ended, on whichever day. Only before a diary is open. */
export async function storeLeftEntries() {
  for (const { name } of draftsNamed('diary ')) {
    // The fifth part is there only if the entry had a record; otherwise the controller looks for
    // the day's entry itself.
    const [, calendar, topic, day, entry] = name.split(' ')
    const current = getnUserIndex({ uuid: Number(calendar) })
    const tag = tags.all.find(({ uuid, calendarUuid }) => uuid === Number(topic) && calendarUuid === current?.calendarUuid)
    const record = entry ? await dbMenstruations.where({ uuid: Number(entry) }).first() : undefined
    // A draft whose calendar or topic isn't found is passed over.
    if (current && tag) make(EntryController, { arguments: { current } }, tag, day!, record).close()
  }
  // Closing doesn't wait for the save, so the queue is awaited here.
  await settled()
}
