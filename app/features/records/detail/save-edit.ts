import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'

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
  try {
    edit()
    await save()
    return true
  } catch (error) {
    Object.assign(record, before)
    debugLog('An edit was not stored', { error, tag: 'detail' })
    snackbar('错误', reasonOf(error, '保存失败，请重试'))
    return false
  }
}
