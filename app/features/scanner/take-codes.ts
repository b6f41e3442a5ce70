import type { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { showScannedCalendar } from '#app/features/family/index.ts'
import { openRecord } from '#app/features/records/index.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { readInvitation } from '#app/services/calendars/join-calendar.ts'
import { findTaggedRecord } from '#app/services/records/tagged-record.ts'
import { takerOf } from './scan-keys.ts'

export interface Scanning {
  /** Only calendars of these can be joined. */
  styles?: readonly DbAppsCalendarStyle[]
}

/** `leave` closes the scanner, with the user's place in the calendar that he has joined. */
type Leave = (member?: DbCalendarUserIndex) => void

export async function takeCodes(texts: string[], scanning: Scanning, leave: Leave) {
  let isKnown = false
  for (const text of texts) isKnown = await takeCode(text, scanning, leave)
  if (!isKnown) showToast('无法识别扫描内容')
}

/** False when the text says nothing to this app. A toy's number may look like an invitation: what is bound comes first. */
async function takeCode(text: string, { styles }: Scanning, leave: Leave) {
  const take = takerOf(text)
  const record = take ? undefined : await findTaggedRecord(text)
  const invitation = readInvitation(text)
  if (take) await take(text, () => leave())
  else if (record) {
    leave()
    void openRecord(record)
  } else if (invitation) {
    const answer = await showScannedCalendar({ invitation, styles })
    if (answer) leave(answer === 'own' ? undefined : answer)
  }
  return Boolean(take ?? record ?? invitation)
}
