/*
 * Builds the menu of one record in the feed, with entries to copy, edit, tag and delete it.
 * Building it changes nothing: the work waits in each entry's run.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openEditorPage } from '#app/features/photo-text/index.ts'
import { showEditorTagView } from '#app/features/topics/index.ts'
import { copyText } from '#app/kit/basics/copy-text.ts'
import type { BaseController } from '#app/kit/controller.ts'
import type { MenuEntry } from '#app/kit/menu/card-menu.ts'
import { tryToStore } from '#app/kit/save-change.ts'

/**
 * The text is taken when the menu is built, so a later change of the record doesn't reach it.
 */
const copy = (label: string, icon: string, text: string): MenuEntry => ({ label, icon, run: () => copyText(text), isPassing: true })

/**
 * The second copy entry exists only if the record has analyzeResults.
 */
export const menuOf = (record: DbMenstruation, controller: BaseController): MenuEntry[] => [
  copy('复制我说的话', 'content_copy', record.say),
  ...(record.analyzeResults ? [copy('复制叶叶说的话', 'content_paste', record.analyzeResults.context)] : []),
  { label: '修改我说的话', icon: 'edit', run: () => openEditorPage(record, controller) },
  { label: '修改标签', icon: 'sell', run: () => showEditorTagView(record, controller), isLastOfGroup: true },
  { label: '删除', icon: 'delete', run: () => tryToStore(() => record.delete()), isDestructive: true },
]
