import { parseJson, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { reasonOf } from '#app/base/storage-error.ts'
import { draftNamed, type DbDraft } from '#app/store/db-drafts.ts'
import type { BaseController } from '../controller.ts'
import { snackbar } from '../feedback/snackbar.ts'

/**
 * Keeps what the user has entered, with every change, for him alone. `restore` gets what was left over from the last
 * time. The save of what it becomes ends the draft: `record.save({ drafts: [draft] })`.
 */
export function keepDraft<T>(
  owner: BaseController,
  /** A function, where it can change: the draft goes on under the new name. */
  name: string | (() => string),
  /** Nothing, or the same as at the beginning, needs no draft. */
  read: () => T | undefined,
  restore: (entered: T) => unknown,
): DbDraft {
  const nameNow = typeof name === 'string' ? () => name : name
  const draft = draftNamed(nameNow())
  const empty = writeJson(read())
  const keep = keeperOf(draft)
  if (draft.value) void bringBack(draft, restore)
  owner.addEver(nameNow, (name) => {
    const left = draftNamed(name)
    // Two that say something each wait for their own save.
    if (draft.value && left.value) return
    draft.name = name
    if (left.value) void bringBack(left, restore)
    else if (draft.value) void keep(draft.value)
  })
  owner.addEver(
    () => writeJson(read()),
    (entered = '') => keep(entered === empty ? '' : entered),
  )
  return draft
}

/** Whoever writes on a full phone learns of it while his words are still before him, and once is enough. */
function keeperOf(draft: DbDraft) {
  let isTold = false
  return async (value: string) => {
    try {
      await draft.keep(value)
    } catch (error) {
      debugLog(`${draft.name} is not kept`, { error, tag: 'draft' })
      if (!isTold) snackbar('正在写的内容还没有保存', reasonOf(error, '暂时无法保存到手机，请先不要关闭应用。'))
      isTold = true
    }
  }
}

/** An earlier version of the app may have written it: the page must open all the same. */
async function bringBack<T>({ name, value }: DbDraft, restore: (entered: T) => unknown) {
  try {
    await restore(parseJson(value) as T)
  } catch (error) {
    debugLog(`${name} can not be restored`, { error, tag: 'draft' })
  }
}
