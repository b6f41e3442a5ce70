import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { saveAll, type Row } from '#app/store/row.ts'

/** All that can be changed in a calendar, a place in it, and a user. */
const written = ['roleName', 'avatar', 'attribute', 'settingds', 'userName']

/** Stores what `change` does to the row, with files that belong to it. If that fails all is as before, and the user is told. */
export async function saveChange(row: SyncDbInterface, change: () => void, { drafts = [], files = [] }: Along = {}) {
  const before = Object.fromEntries(Object.entries(row).filter(([name]) => written.includes(name)))
  try {
    change()
    await saveAll([...files, row], { drafts })
    return true
  } catch (error) {
    Object.assign(row, before)
    debugLog('A change was not stored', { error, tag: 'calendars' })
    snackbar('错误', reasonOf(error, '保存失败，请重试'))
    return false
  }
}

interface Along {
  files?: readonly Row[]
  drafts?: readonly Row[]
}
