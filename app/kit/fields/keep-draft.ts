import { parseJson, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { draftNamed, type DbDraft } from '#app/store/db-drafts.ts'
import type { BaseController } from '../controller.ts'

/**
 * Keeps what the user has entered, with every change, for him alone. `restore` gets what was left over from the last
 * time. The save of what it becomes ends the draft: `record.save({ drafts: [draft] })`.
 */
export function keepDraft<T>(
  owner: BaseController,
  name: string,
  /** Nothing, or the same as at the beginning, needs no draft. */
  read: () => T | undefined,
  restore: (entered: T) => unknown,
): DbDraft {
  const draft = draftNamed(name)
  const empty = writeJson(read())
  if (draft.value) void bringBack(draft, restore)
  owner.addEver(
    () => writeJson(read()),
    (entered = '') =>
      draft.keep(entered === empty ? '' : entered).catch((error) => debugLog(`${name} is not kept`, { error, tag: 'draft' })),
  )
  return draft
}

/** An earlier version of the app may have written it: the page must open all the same. */
async function bringBack<T>({ name, value }: DbDraft, restore: (entered: T) => unknown) {
  try {
    await restore(parseJson(value) as T)
  } catch (error) {
    debugLog(`${name} can not be restored`, { error, tag: 'draft' })
  }
}
