import { debugLog } from '#app/base/log.ts'
import { toText } from '#app/base/json.ts'
import { readDocument } from '#app/data/document/document.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'

/** The words of an entry, and the address of its first picture. One that can't be read shows neither. */
export function previewOf(entry: DbMenstruation | undefined): { text: string; picture?: string } {
  try {
    const inserts = readDocument(entry?.findContext(DuskLeafDiaryOpenaiResult)?.diary).map(({ insert }) => insert)
    const pictures = inserts.flatMap((insert) => (typeof insert === 'string' ? [] : (toText(insert.image) ?? [])))
    return { text: inserts.filter((insert) => typeof insert === 'string').join('').trim(), picture: pictures[0] }
  } catch (error) {
    debugLog('A diary entry can not be read', { error, tag: 'diary' })
    return { text: '' }
  }
}
