import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import { saveAll, type Row } from '#app/store/row.ts'
import { snackbar } from './feedback/snackbar.ts'

interface Along {
  /** Belong to the row, and are stored before it. */
  files?: readonly Row[]
  drafts?: readonly Row[]
}

/** Stores what `change` does to the row, with files that belong to it. If that fails all is as before, and the user is told. */
export async function saveChange(row: Row, change: () => void, { drafts = [], files = [] }: Along = {}) {
  let undo = () => {}
  try {
    undo = apply(row, change)
    await saveAll([...files, row], { drafts })
    return true
  } catch (error) {
    undo()
    debugLog('A change was not stored', { error, tag: 'save' })
    snackbar('错误', reasonOf(error, '保存失败，请重试'))
    return false
  }
}

/** Answers with the way back, which leaves alone what others write meanwhile. */
function apply(row: Row, change: () => void) {
  const before = Object.entries(row)
  const undo = (values = before) => void Object.assign(row, Object.fromEntries(values))
  try {
    change()
  } catch (error) {
    undo()
    throw error
  }
  const now: Record<string, unknown> = { ...row }
  const changed = before.filter(([name, value]) => now[name] !== value)
  return () => undo(changed)
}
