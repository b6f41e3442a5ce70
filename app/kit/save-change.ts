import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import { saveAll, type Row } from '#app/store/row.ts'
import { confirm } from './dialog/dialog.ts'
import { snackbar } from './feedback/snackbar.ts'

interface Along {
  /** Belong to the row, and are stored before it. */
  files?: readonly Row[]
  drafts?: readonly Row[]
}

/**
 * Stores what `change` does to the row, or to several together, with files that belong to it. If that fails all is as
 * before, and the user is told.
 */
export async function saveChange(changed: Row | readonly Row[], change: () => void, { drafts = [], files = [] }: Along = {}) {
  const rows = [changed].flat()
  let undo = () => {}
  const isStored = await tryToStore(() => {
    undo = apply(rows, change)
    return saveAll([...files, ...rows], { drafts })
  })
  if (!isStored) undo()
  return isStored
}

/** Answers whether it went well; if not, the user is told why, `otherwise` where nobody knows it. */
export async function tryToStore(store: () => Promise<unknown>, otherwise = '保存失败，请重试') {
  try {
    await store()
    return true
  } catch (error) {
    debugLog('A change was not stored', { error, tag: 'save' })
    snackbar('错误', reasonOf(error, otherwise))
    return false
  }
}

/** Asked before a page closes over words that can't be stored. */
export const confirmLoss = () =>
  confirm('内容还没有保存', '现在离开，刚写的内容可能会丢失。', { confirm: '仍然离开', isDangerous: true })

/** Asked before something is thrown away that lies nowhere else. */
export const confirmDiscard = (title: string, consequence: string) =>
  confirm(title, consequence, { confirm: '放弃', isDangerous: true })

/** Answers with the way back, which leaves alone what others write meanwhile. */
function apply(rows: readonly Row[], change: () => void) {
  const before = rows.map((row) => ({ row, values: Object.entries(row) }))
  const undo = (entries = before) => entries.forEach(({ row, values }) => Object.assign(row, Object.fromEntries(values)))
  try {
    change()
  } catch (error) {
    undo()
    throw error
  }
  const changed = before.map(({ row, values }) => {
    const now: Record<string, unknown> = { ...row }
    return { row, values: values.filter(([name, value]) => now[name] !== value) }
  })
  return () => undo(changed)
}
