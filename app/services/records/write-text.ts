import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { joinValues } from '#app/data/document/join-documents.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { forgetFindings } from '#app/data/menstruation/keep-findings.ts'
import { isReadable, modeOfEdited } from '#app/data/record/storage-mode.ts'
import { leaveThemes } from './file-under-themes.ts'

/** Puts in what somebody has made of the words `before`. What others have written there meanwhile stays. */
export function rewriteText(record: DbMenstruation, before: string, say: string) {
  writeText(record, joinValues({ known: [before], ours: say, theirs: record.say.trim() }, true))
}

/** Puts other words into a record. */
export function writeText(record: DbMenstruation, say: string) {
  const context = record.voiceRecordContext
  context.say = say
  record.updateContext()
  record.indexWords = context.getTags()
  record.initWordCount()
  const mode = modeOfEdited(record, getCalendar(record.calendarUuid)?.getStorageModel())
  if (isReadable(mode)) return
  forgetFindings(record)
  leaveThemes(record)
}

/** After a change of its text or themes the record is found by the new ones, and no longer by those that are gone. */
export function keepFindable(record: DbMenstruation, change: () => void) {
  const earlier = namesIn(record)
  change()
  const names = namesIn(record)
  record.keywords = record.keywords.filter((name) => names.includes(name) || !earlier.includes(name))
  record.addKeywords(names)
}

/** The tags in the text and the themes. */
const namesIn = (record: DbMenstruation) => [
  ...record.voiceRecordContext.getTags(),
  ...record.getAllThemes().map(({ name }) => name),
]
