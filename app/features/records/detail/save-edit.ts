import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { tryToStore } from '#app/kit/save-change.ts'

const edited = [
  'dataString',
  'attribute',
  'theme',
  'themeUuids',
  'keywords',
  'indexWords',
  'recordType',
  'wordCount',
  'locationName',
  'isDelete',
  'isCarried',
  'syncAt',
] as const

/** Stores what `edit` does to the record. If that fails, the record is as before, and the user is told. */
export async function saveEdit(record: DbMenstruation, edit: () => void, save: () => Promise<unknown> = () => record.editorSave()) {
  const before = Object.fromEntries(edited.map((name) => [name, record[name]]))
  const isStored = await tryToStore(() => {
    edit()
    return save()
  })
  if (!isStored) Object.assign(record, before)
  return isStored
}
