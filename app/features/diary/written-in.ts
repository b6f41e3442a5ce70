import { readDocument, type Operation } from '#app/data/document/document.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'

/** What a diary's entry says. */
export function writtenIn(record: DbMenstruation): Operation[] {
  const { diary } = record.findContext(DuskLeafDiaryOpenaiResult)!
  return read(diary).filter((operation) => !isSuggestion(operation))
}

/** What is no document is shown as it stands, so that nobody writes over it unseen. */
function read(diary: string): Operation[] {
  try {
    return readDocument(diary)
  } catch {
    return [{ insert: diary }]
  }
}

/** An earlier version of the app left the assistant's suggestions in the text. */
const isSuggestion = ({ insert }: Operation) => typeof insert === 'object' && 'optimize_blocks' in insert
